/**
 * Removes the globals that Node has and phones lack, and installs React Native's own. Expo adds its globals afterwards.
 */
import { jest } from '@jest/globals';
import { outside } from './outside';

/** According to the source of Hermes in React Native 0.85. Newer versions of Node have more of these than Node 20. */
const LACKING: [owner: object, names: string[]][] = [
  [globalThis, ['crypto', 'Crypto', 'CryptoKey', 'SubtleCrypto', 'localStorage', 'sessionStorage']],
  [globalThis, ['BroadcastChannel', 'MessageChannel', 'SharedArrayBuffer', 'Atomics', 'WebAssembly']],
  [globalThis, ['ReadableStream', 'WritableStream', 'TransformStream']],
  [globalThis, ['CompressionStream', 'DecompressionStream', 'FinalizationRegistry', 'Iterator']],
  [Array.prototype, ['toSorted']],
  [Array, ['fromAsync']],
  [Object, ['groupBy']],
  [Map, ['groupBy']],
  [Promise, ['withResolvers']],
  [Uint8Array, ['fromBase64']],
  [Intl, ['Segmenter', 'PluralRules', 'RelativeTimeFormat', 'ListFormat', 'DisplayNames', 'Locale']],
];

const define = (name: string, value: unknown) =>
  Object.defineProperty(globalThis, name, { value, configurable: true, writable: true });

for (const [owner, names] of LACKING) for (const name of names) Reflect.deleteProperty(owner, name);

define('self', globalThis);
define('navigator', { product: 'ReactNative' });
// React Native's `fetch` installs `Headers`, `Request` and `Response` only where there is no `fetch` yet.
define('fetch', undefined);
jest.requireActual('react-native/Libraries/Network/fetch');
jest.doMock('react-native/Libraries/Blob/NativeFileReaderModule', () => ({}));
jest.requireActual('react-native/Libraries/Core/setUpXHR');
define('WebSocket', outside.network.WebSocket);
