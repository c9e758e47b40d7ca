const { readFileSync } = require('node:fs');
const path = require('node:path');
const { getConfig } = require('expo/config');
const { getDefaultConfig } = require('expo/metro-config');
const { autolinking } = require('./package.json').expo;
const { writeLargeTexts } = require('./scripts/largeTexts');
const { isLeftOut, standInFor } = require('./scripts/phoneModules');

// Metro looks for files after it has read this configuration.
writeLargeTexts();

const config = getDefaultConfig(__dirname);

// The build settings end up in the bundle, so a bundle cached under others must not be taken for this one.
// The same goes for the modules that the transformer imports.
const transformations = ['./scripts/plainExports', './scripts/withoutTexts'].map((name) =>
  readFileSync(require.resolve(name), 'utf8'),
);
config.cacheVersion = JSON.stringify([getConfig(__dirname).exp, transformations]);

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
  // The checks' messages in fifty languages, which nobody sees: half of the library.
  if (name === '../locales/index.js' && context.originModulePath.includes('/node_modules/zod/')) {
    return { type: 'empty' };
  }
  // The formula font, which its package names by an import map of its own. Rspack knows those.
  if (name.startsWith('#default-font/')) {
    const font = name.replace('#default-font/', '@mathjax/mathjax-newcm-font/js/');
    return context.resolveRequest(context, font, platform);
  }
  if (platform !== 'web') {
    const folder = path.dirname(context.originModulePath);
    if (isLeftOut(name, folder) || isUnlinked(name, platform)) return { type: 'empty' };
    const standIn = standInFor(name);
    if (standIn) return { type: 'sourceFile', filePath: standIn };
  }
  return context.resolveRequest(context, name, platform);
};

module.exports = config;
