/**
 * Metro's usual transformer, but a built library that runs aside from the app is no module of it: phones import its text,
 * and browsers an address of it.
 */
const { createRequire } = require('node:module');

// The one that Expo brings.
const usual = createRequire(require.resolve('expo/package.json'))('@expo/metro-config/babel-transformer');

function asText(source, platform) {
  // A text with other characters takes twice the memory.
  const ascii = source.replace(
    /[^\0-\x7f]/g,
    (char) => `\\u${char.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
  const text = JSON.stringify(ascii);
  return `export default ${platform === 'web' ? `URL.createObjectURL(new Blob([${text}]))` : text};`;
}

module.exports = {
  ...usual,
  transform(file) {
    const isText = /(mermaid\.min\.js|pdf(\.worker)?\.min\.mjs)$/.test(file.filename);
    return usual.transform(isText ? { ...file, src: asText(file.src, file.options.platform) } : file);
  },
};
