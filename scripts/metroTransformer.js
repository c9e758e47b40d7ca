/**
 * Metro's usual transformer, except for two kinds of files:
 * - Browsers import the address of built libraries that run separately from the app.
 * - A phone's bundle leaves out the texts that `largeTexts.js` has written to files.
 */
const { createRequire } = require('node:module');
const withoutTexts = require('./withoutTexts');

// The transformer that Expo includes.
const usual = createRequire(require.resolve('expo/package.json'))('@expo/metro-config/babel-transformer');

const LIBRARY = /(mermaid\.min\.js|pdf(\.worker)?\.min\.mjs)$/;
const TRANSLATION = /(^|[\\/])src[\\/]text[\\/](?!en[\\/])\w+[\\/]/;

const asAddress = (source) => `export default URL.createObjectURL(new Blob([${JSON.stringify(source)}]));`;

module.exports = {
  ...usual,
  transform(file) {
    const { filename, src, options, plugins = [] } = file;
    if (LIBRARY.test(filename)) return usual.transform({ ...file, src: asAddress(src) });
    // While developing, the modules stay whole, so that a change of a text shows.
    const isSplit = TRANSLATION.test(filename) && options.platform !== 'web' && !options.dev;
    return usual.transform(isSplit ? { ...file, plugins: [...plugins, withoutTexts] } : file);
  },
};
