/** What a phone's bundle leaves out. The phone tests leave it out too, so they show what would be missing. */

const UNREACHED = [
  // For views that this app doesn't have.
  '@livekit/components-react',
  'expo-symbols',
  // The bundle begins with a newer version, which provides all of these streams.
  'web-streams-polyfill',
];

/** Schemas are never turned into JSON Schema. */
const JSON_SCHEMA = /\/(json-schema-processors|to-json-schema)\.c?js$/;

/** The characters of the formula font come from a file (see largeTexts.js). */
const isFontData = (name, folder) =>
  name.startsWith('./svg/') && name !== './svg/delimiters.js' && /mathjax-newcm-font[\\/]\w+$/.test(folder);

/** `folder` is that of the importing module. */
const isLeftOut = (name, folder) =>
  UNREACHED.includes(name) || JSON_SCHEMA.test(name) || isFontData(name, folder);

module.exports = { isLeftOut };
