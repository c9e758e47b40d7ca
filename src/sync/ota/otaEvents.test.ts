/*
 * Checks the word chosen for an error: a well-formed code beats the message, and the earlier
 * pattern wins, so "The host timed out" is a timeout although "host" alone would mean network.
 */
import { expect, test } from 'vitest';
import { otaErrorKind } from './otaEvents';

test.each([
  [Object.assign(new Error('timeout'), { code: 'ERR_UPDATES_FETCH' }), 'ERR_UPDATES_FETCH'],
  [Object.assign(new Error('Time  out'), { code: 'lower' }), 'timeout'],
  ['The host timed out', 'timeout'],
  [new Error('Socket closed with 503'), 'network'],
  [new Error('Status 503.'), 'http'],
  [new Error('Read 15030 bytes'), 'unknown'],
  [new Error('No space left on device'), 'storage'],
  [null, 'unknown'],
])('%o is reported as %s', (error, kind) => {
  expect(otaErrorKind(error)).toBe(kind);
});
