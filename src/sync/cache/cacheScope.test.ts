/*
 * Follows the cache scope through sign-in, change of server and sign-out, then checks the encoding
 * of the keys built from it. The first test expects the module's untouched state, so it has to run
 * before anything else sets a scope.
 */
import { expect, test } from 'vitest';
import {
  configureMobileCacheScope,
  decodeScopedKey,
  encodeScopedKey,
  mobileCacheGeneration,
  mobileCacheIsSignedOut,
  mobileCacheScope,
  resetMobileCacheScope,
  scopedMobileKey,
} from './cacheScope';

test('each change of account, server or sign-out raises the generation once', () => {
  const state = () => [mobileCacheScope(), mobileCacheGeneration(), mobileCacheIsSignedOut()];
  expect(state()).toEqual([null, 0, false]);
  configureMobileCacheScope('https://a.test', 'ann');
  // The same pair again leaves the generation at 1.
  configureMobileCacheScope('https://a.test', 'ann');
  expect(state()).toEqual(['["https://a.test","ann"]', 1, false]);
  configureMobileCacheScope('https://b.test', 'ann');
  expect(mobileCacheGeneration()).toBe(2);
  resetMobileCacheScope();
  expect(state()).toEqual([null, 3, true]);
  expect(scopedMobileKey('laptop', 's1')).toBeNull();
});

test('a scoped key gives its parts back, whatever they contain', () => {
  // JSON writes the lone surrogate as an escape; encodeURIComponent would throw on the raw
  // character.
  const parts = ['["https://a.test","ann"]', 'Büro 1/2', '\ud800'];
  const key = encodeScopedKey(parts);
  expect(key).toMatch(/^v2:[\w\-.!~*'()%]+$/);
  expect(decodeScopedKey(key)).toEqual(parts);
  // In turn: another prefix, a broken percent escape, text that isn't JSON, and JSON that isn't an
  // array.
  for (const foreign of ['v1:%5B%5D', 'v2:%', 'v2:nothing', 'v2:%7B%7D']) {
    expect(decodeScopedKey(foreign)).toBeNull();
  }
});
