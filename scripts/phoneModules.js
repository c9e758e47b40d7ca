/** What a phone's bundle leaves out. The phone tests leave it out too, so they show what would be missing. */

const UNREACHED = [
  // For views that this app doesn't have.
  '@livekit/components-react',
  'expo-symbols',
  '@expo/ui/jetpack-compose',
  '@expo/ui/jetpack-compose/modifiers',
  // The engine has this method.
  'array.prototype.at',
  // The bundle begins with a newer version, which provides all of these streams.
  'web-streams-polyfill',
  // Reanimated's drawing in browsers.
  '../layoutReanimation/web',
  '../layoutReanimation/web/domUtils',
];

/** Modules whose names others have too: the folder that imports them, and the names. */
const UNREACHED_FILES = [
  // Views and hooks for calls, which need `@livekit/components-react`.
  [/@livekit[\\/]react-native[\\/]src$/, /^\.\/(components\/|hooks$|useParticipant$|useRoom$)/],
  // The app uses Fade and Slide.
  [
    /layoutReanimation[\\/]defaultAnimations$/,
    /^\.\/(Bounce|Flip|Lightspeed|Pinwheel|Roll|Rotate|Stretch|Zoom)$/,
  ],
  // Schemas are turned neither into code nor into JSON Schema, nor made from it.
  [/[\\/]zod[\\/]/, /\/(compile|from-json-schema|json-schema-processors|to-json-schema)\.c?js$/],
  // The characters of the formula font come from a file (see largeTexts.js).
  [/mathjax-newcm-font[\\/]\w+$/, /^\.\/svg\/(?!delimiters\.js$)/],
  // A part of the router's toolbar, which calls `@expo/ui` as soon as it loads.
  [/toolbar[\\/]StackToolbarView$/, /^\.\/native$/],
];

/** `folder` is that of the importing module. */
const isLeftOut = (name, folder) =>
  UNREACHED.includes(name) ||
  UNREACHED_FILES.some(([folders, names]) => folders.test(folder) && names.test(name));

const idle = require.resolve('./standIns/idle');

/** What phones load in place of a module that can't be missing. */
const STAND_INS = new Map([
  ['../implementations/ReactNativeRenderer-prod', require.resolve('./standIns/oldRenderer')],
  // The engine has this method too.
  ['promise.allsettled', idle],
  // The first call would replace the app's `URL`, which can do as much.
  ['react-native-url-polyfill', idle],
  // Protocols that the module of the curves prepares whenever it loads.
  ['./abstract/frost.js', idle],
  ['./abstract/oprf.js', idle],
]);

module.exports = { isLeftOut, standInFor: (name) => STAND_INS.get(name) };
