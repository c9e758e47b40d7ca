/*
 * Compares both Base64 alphabets with Node's `Buffer`, then tests missing padding and malformed
 * text, which must throw instead of yielding bytes.
 */
import { expect, test } from 'vitest';
import { decodeBase64, encodeBase64 } from './base64';

test.each(['base64', 'base64url'] as const)('%s agrees with the platform at every length', (variant) => {
  for (const length of [0, 1, 2, 3, 4, 5, 6, 255, 256, 257, 100_000]) {
    // 151 is odd, so each full run of 256 indexes yields every byte value once; the shifted index
    // makes the next run differ.
    const bytes = Uint8Array.from({ length }, (_, index) => (index * 151 + (index >> 8)) % 256);
    const text = Buffer.from(bytes).toString(variant);
    expect(encodeBase64(bytes, variant)).toBe(text);
    expect(Buffer.from(decodeBase64(text, variant)).equals(bytes)).toBe(true);
  }
});

test('padding may be missing, in either alphabet', () => {
  // The letters stand for 62, 63 and 60: 18 bits, of which the first 16 are 251 and 255.
  expect([...decodeBase64('-_8', 'base64url'), ...decodeBase64('-_8=', 'base64url')]).toEqual([
    251, 255, 251, 255,
  ]);
  expect([...decodeBase64('+/8')]).toEqual([251, 255]);
});

test.each([
  ['-_8=', 'base64'],
  ['+/8=', 'base64url'],
  ['A', 'base64'],
  ['AAAAA', 'base64'],
  ['AA=', 'base64'],
  ['AAA==', 'base64'],
  ['A===', 'base64'],
  ['AA==AA==', 'base64'],
  ['AA AA', 'base64'],
  ['AAé=', 'base64'],
] as const)('%j is no %s', (text, variant) => {
  expect(() => decodeBase64(text, variant)).toThrow('Invalid Base64');
});
