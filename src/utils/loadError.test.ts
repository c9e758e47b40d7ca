/*
 * Pins down how failures are sorted into classes, turned into text and reworded for a person. The
 * tables hold near misses next to matches, because both the classes and the bare messages are
 * found by regular expressions in which order, word boundaries and letter case matter. The last
 * test covers the deadline, whose message has to fit those same patterns.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  classifyLoadError,
  humanizeTransportMessage,
  isBareTransportMessage,
  loadErrorText,
  withLoadTimeout,
} from './loadError';
import { refusalError } from './rpcError';

// Runs after a failed assertion too, so fake timers don't leak into another test.
afterEach(() => {
  vi.useRealTimers();
});

// The first matching sign wins, so "machine offline, request timed out" is a timeout. "4010" fails
// the word boundary around 401, and the line break in "machine\noffline" stops `.*`. For an
// `RpcError` the kind decides, and its text is searched just for sign-in words: "The build timed
// out: no network" stays "failed".
test.each([
  ['Request failed with 401', 'auth'],
  ['code 4010', 'failed'],
  ['UNAUTHORISED', 'auth'],
  ['machine offline, request timed out', 'timeout'],
  ['ran out of time', 'failed'],
  ['The machine m1 is offline', 'offline'],
  ['your computer is offline', 'failed'],
  ['machine\noffline', 'failed'],
  ['Target socket disconnected', 'offline'],
  ['connect ECONNREFUSED', 'network'],
  ['No Network', 'network'],
  ['Loading chunk 12 failed.', 'network'],
  ['网络异常', 'network'],
  [new DOMException('', 'AbortError'), 'failed'],
  [refusalError('The build timed out: no network'), 'failed'],
  [refusalError('Your sign-in was refused: 401'), 'auth'],
  [refusalError('operation has timed out'), 'timeout'],
  ['', 'failed'],
])('%j is of the class "%s"', (failure, expected) => {
  expect(classifyLoadError(failure)).toBe(expected);
});

test('every value has a text', () => {
  const circular: Record<string, unknown> = {};
  circular.self = circular;
  // The BigInt makes `JSON.stringify` throw, and without a prototype there is no `toString` to
  // fall back on.
  const nameless = Object.assign(Object.create(null), { big: 1n });
  // With an empty message, the error's name is the text.
  const nothing = Object.assign(new Error(), { name: 'AbortError' });
  expect([null, 'as it is', nothing, { code: 7 }, undefined, circular, nameless].map(loadErrorText)).toEqual([
    '',
    'as it is',
    'AbortError',
    '{"code":7}',
    '',
    '[object Object]',
    '[object Object]',
  ]);
});

// `translate` returns its key, so the expected strings show which texts were chosen.
test('only a text that is nothing but a transport message is reworded', () => {
  const translate = (key: string) => key;
  expect(humanizeTransportMessage(' Error: Socket not connected ', translate)).toBe(
    'loadError.network\nloadError.actionHint\n\n(Error: Socket not connected)',
  );
  expect(humanizeTransportMessage('Target machine is offline: m-1', translate)).toMatch(
    /^loadError\.offline\n/,
  );
  // The patterns accept "Request timeout" alone or "timed out after" with digits and "ms"; "after
  // 30 s" fits neither, so the text comes back unchanged.
  expect(humanizeTransportMessage('Request timeout after 30 s', translate)).toBe(
    'Request timeout after 30 s',
  );
  expect(humanizeTransportMessage(undefined, translate)).toBeUndefined();
});

// An error name in front, a host in parentheses or an address on the next line still counts as
// part of the bare message.
test.each([
  ['Failed to fetch', 'network'],
  ['Failed to fetch (api.norvo.example)', 'network'],
  ['TypeError: Load failed', 'network'],
  ['NetworkError when attempting to fetch resource.', 'network'],
  ['Network request failed', 'network'],
  ['The Internet connection appears to be offline.', 'network'],
  ['Loading chunk 12 failed.\n(error: https://norvo.example/_expo/12-ab.js)', 'network'],
  ['Request timed out after 15000ms', 'timeout'],
  ['plugin-rpc timed out after 30000ms', 'timeout'],
])('“%s” is nothing that a person should read', (text, expected) => {
  expect(classifyLoadError(new TypeError(text))).toBe(expected);
  expect(isBareTransportMessage(text)).toBe(true);
});

// The lost-request words match with their exact case and must fill the whole text. "Upload failed"
// has a lower-case "load" inside a word, and the branch name follows "Failed to fetch".
test.each(['Upload failed', 'Image load failed: no such file', 'Failed to fetch the branch “main”'])(
  '“%s” already says what went wrong',
  (text) => expect(isBareTransportMessage(text)).toBe(false),
);

test('a load that misses its deadline fails with a message of the transport, and one in time leaves no timer', async () => {
  vi.useFakeTimers();
  // This promise never settles, so the deadline alone can end the wait. The `catch` is attached
  // before time moves, which keeps the rejection handled.
  const late = withLoadTimeout(new Promise<string>(() => {}), 45_000).catch(loadErrorText);
  vi.advanceTimersByTime(45_000);
  expect(await late).toBe('load timed out after 45000ms');
  // Ties the wording in `withLoadTimeout` to the bare-message pattern: changing one without the
  // other fails here.
  expect(isBareTransportMessage(await late)).toBe(true);

  expect(await withLoadTimeout(Promise.resolve('page'), 45_000)).toBe('page');
  await expect(withLoadTimeout(Promise.reject(new Error('no')), 45_000)).rejects.toThrow('no');
  await Promise.resolve();
  // Zero means that the resolved and the rejected load both gave up their 45-second timers.
  expect(vi.getTimerCount()).toBe(0);
});
