/*
 * Checks both formats in each direction, and that decoding refuses half a byte, a prefix, a space,
 * and colons when the `mac` format was not asked for.
 */
import { expect, test } from 'vitest';
import { decodeHex, encodeHex } from './hex';

test.each([
  [[], '', ''],
  [[10], '0A', '0A'],
  [[0, 15, 255], '000FFF', '00:0F:FF'],
])('%j is written %j, or %j with colons, and read again', (bytes, normal, mac) => {
  expect([encodeHex(Uint8Array.from(bytes)), encodeHex(Uint8Array.from(bytes), 'mac')]).toEqual([
    normal,
    mac,
  ]);
  expect([...decodeHex(normal.toLowerCase())]).toEqual(bytes);
  expect([...decodeHex(mac, 'mac')]).toEqual(bytes);
});

test.each(['0', '0x', '00:0F', ' 00'])('%j is no hexadecimal text', (text) => {
  expect(() => decodeHex(text)).toThrow('Invalid');
});
