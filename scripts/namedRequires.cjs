/**
 * Rspack keeps the whole of React Native for CommonJS code that requires it as one object, but only the named exports
 * where each is required by itself. The router uses a few.
 */
module.exports = (source) =>
  source.replace(/(?<=(\w+) = )require\("react-native"\)/, (whole, name) => {
    const uses = Array.from(source.matchAll(new RegExp(`\\b${name}\\.(\\w+)`, 'g')), ([, member]) => member);
    return `{ ${[...new Set(uses)].map((member) => `${member}: ${whole}.${member}`).join(', ')} }`;
  });
