/** Resolves modules as the bundler does where Jest differs. Jest loads this file without compiling it. */
const path = require('node:path');
const resolveForReactNative = require('@react-native/jest-preset/jest/resolver');

const textFolder = path.join(__dirname, '../../src/text');

module.exports = (request, options) => {
  // Must be the same replacement as in metro.config.js.
  if (request === 'react/compiler-runtime' && options.basedir !== textFolder) {
    return path.join(textFolder, 'renderMemory.ts');
  }
  // Jest ignores the package's "browser" field, with which phones get the transport over the global WebSocket.
  const isSocketClient = options.basedir.includes('engine.io-client');
  return resolveForReactNative(isSocketClient ? request.replace(/\.node\.js$/, '.js') : request, options);
};
