/**
 * When CommonJS code requires React Native as one object, Rspack keeps all of it. When each export is required
 * separately, Rspack only keeps these. The router only uses a few.
 */
module.exports = (source) =>
  source.replace(/(?<=(\w+) = )require\("react-native"\)/, (whole, name) => {
    const uses = Array.from(source.matchAll(new RegExp(`\\b${name}\\.(\\w+)`, 'g')), ([, member]) => member);
    return `{ ${[...new Set(uses)].map((member) => `${member}: ${whole}.${member}`).join(', ')} }`;
  });
