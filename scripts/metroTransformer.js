/**
 * Metro's usual transformer, except for built libraries that run separately from the app: phones import their text, and
 * browsers their address.
 */
const { createRequire } = require('node:module');

// The transformer that Expo includes.
const usual = createRequire(require.resolve('expo/package.json'))('@expo/metro-config/babel-transformer');

function asText(source, platform) {
  // A text with non-ASCII characters takes twice the memory.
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
