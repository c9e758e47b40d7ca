/** Metro's usual transformer, except that browsers import the address of built libraries that run separately from the app. */
const { createRequire } = require('node:module');

// The transformer that Expo includes.
const usual = createRequire(require.resolve('expo/package.json'))('@expo/metro-config/babel-transformer');

const LIBRARY = /(mermaid\.min\.js|pdf(\.worker)?\.min\.mjs)$/;

const asAddress = (source) => `export default URL.createObjectURL(new Blob([${JSON.stringify(source)}]));`;

module.exports = {
  ...usual,
  transform: (file) =>
    usual.transform(LIBRARY.test(file.filename) ? { ...file, src: asAddress(file.src) } : file),
};
