/**
 * Metro's usual transformer, except that
 * - browsers import the address of built libraries that run separately from the app,
 * - a release for phones leaves out the texts that `largeTexts.js` has written to files,
 * - and its constants are exported in the shortest way.
 */
const { createRequire } = require('node:module');
const plainExports = require('./plainExports');
const withoutTexts = require('./withoutTexts');

// The transformer that Expo includes.
const usual = createRequire(require.resolve('expo/package.json'))('@expo/metro-config/babel-transformer');

const LIBRARY = /(mermaid\.min\.js|pdf(\.worker)?\.min\.mjs)$/;
const OWN_MODULE = /^(?!.*node_modules[\\/]).*\.tsx?$/;
const TRANSLATION = /(^|[\\/])src[\\/]text[\\/](?!en[\\/])\w+[\\/]/;

const asAddress = (source) => `export default URL.createObjectURL(new Blob([${JSON.stringify(source)}]));`;

module.exports = {
  ...usual,
  transform(file) {
    const { filename, src, options, plugins = [] } = file;
    if (LIBRARY.test(filename)) return usual.transform({ ...file, src: asAddress(src) });
    // While developing, the modules stay whole, so that a change of a text shows.
    if (options.platform === 'web' || options.dev || !OWN_MODULE.test(filename)) return usual.transform(file);
    const own = TRANSLATION.test(filename) ? [withoutTexts, plainExports] : [plainExports];
    return usual.transform({ ...file, plugins: [...plugins, ...own] });
  },
};
