import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { bytesToHex, sha256Hex } from './sha256';

test('agrees with the platform at every length around a block, and on long input', () => {
  for (const length of [0, 1, 3, 54, 55, 56, 63, 64, 65, 119, 120, 100_000]) {
    const bytes = Uint8Array.from({ length }, (_, at) => (at * 31 + length) % 256);
    expect(sha256Hex(bytes), `${length} bytes`).toBe(createHash('sha256').update(bytes).digest('hex'));
  }
});

test('writes each byte with two digits', () => {
  expect(bytesToHex(Uint8Array.of(0, 15, 255))).toBe('000fff');
});
