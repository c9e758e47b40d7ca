const path = require('node:path');
const { getConfig } = require('expo/config');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The build settings end up in the bundle, so a bundle cached under others must not be taken for this one.
config.cacheVersion = JSON.stringify(getConfig(__dirname).exp);

config.resolver.assetExts.push('woff2');
config.transformer.babelTransformerPath = require.resolve('./scripts/metroTransformer.js');

/** What compiled components remember ends with the interface language (see the module). */
const renderMemory = path.join(__dirname, 'src/text/renderMemory.ts');

config.resolver.resolveRequest = (context, name, platform) => {
  if (name === 'react/compiler-runtime' && context.originModulePath !== renderMemory) {
    return { type: 'sourceFile', filePath: renderMemory };
  }
  // The checks' messages in fifty languages, which nobody sees: half of the library.
  if (name === '../locales/index.js' && context.originModulePath.includes('/node_modules/zod/')) {
    return { type: 'empty' };
  }
  // The formula font, which its package names by an import map of its own. Rspack knows those.
  if (name.startsWith('#default-font/')) {
    const font = name.replace('#default-font/', '@mathjax/mathjax-newcm-font/js/');
    return context.resolveRequest(context, font, platform);
  }
  return context.resolveRequest(context, name, platform);
};

module.exports = config;
