const path = require('node:path');
const { getConfig } = require('expo/config');
const { getDefaultConfig } = require('expo/metro-config');
const { autolinking } = require('./package.json').expo;
const writeLargeTexts = require('./scripts/largeTexts');

// Metro looks for files after it has read this configuration.
writeLargeTexts();

const config = getDefaultConfig(__dirname);

// The build settings end up in the bundle, so a bundle cached under others must not be taken for this one.
config.cacheVersion = JSON.stringify(getConfig(__dirname).exp);

config.resolver.assetExts.push('woff2', 'txt');
config.transformer.babelTransformerPath = require.resolve('./scripts/metroTransformer.js');

/** What compiled components remember ends with the interface language (see the module). */
const renderMemory = path.join(__dirname, 'src/text/renderMemory.ts');

/** Without its native half, a library is of no use. */
const isUnlinked = (name, platform) => autolinking[platform]?.exclude.includes(name);

config.resolver.resolveRequest = (context, name, platform) => {
  if (name === 'react/compiler-runtime' && context.originModulePath !== renderMemory) {
    return { type: 'sourceFile', filePath: renderMemory };
  }
  // The formula font, which its package names by an import map of its own. Rspack knows those.
  if (name.startsWith('#default-font/')) {
    const font = name.replace('#default-font/', '@mathjax/mathjax-newcm-font/js/');
    return context.resolveRequest(context, font, platform);
  }
  // The router's icons, which this app never shows, bring a font of a megabyte.
  if (name === 'expo-symbols' || isUnlinked(name, platform)) return { type: 'empty' };
  return context.resolveRequest(context, name, platform);
};

module.exports = config;
