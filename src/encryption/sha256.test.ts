/*
 * Compares the app's SHA-256 with Node's, and checks that `digestSha256` falls back to it when the
 * mocked native module rejects or returns a digest of the wrong size.
 */
import { createHash } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { digestSha256 } from './digestSha256.native';
import { sha256, sha256Hex } from './sha256';

/**
 * Vitest moves `vi.mock` above the imports, so the mock function must be hoisted too.
 */
const nativeDigest = vi.hoisted(() => vi.fn<() => Promise<ArrayBuffer>>());
vi.mock('expo-crypto', () => ({ CryptoDigestAlgorithm: {}, digest: nativeDigest }));

test('agrees with the platform at every length around a block, and on long input', () => {
  // 55 and 119 bytes just leave room for the padding; 56 and 120 need another block.
  for (const length of [0, 1, 3, 54, 55, 56, 63, 64, 65, 119, 120, 100_000]) {
    const bytes = Uint8Array.from({ length }, (_, at) => (at * 31 + length) % 256);
    expect(sha256Hex(bytes), `${length} bytes`).toBe(createHash('sha256').update(bytes).digest('hex'));
  }
});

test('a phone computes the digest of a file in JavaScript when the native module fails', async () => {
  const file = Uint8Array.of(1, 2, 3);
  nativeDigest.mockRejectedValueOnce(new Error('no such algorithm'));
  expect(await digestSha256(file)).toEqual(sha256(file));
  nativeDigest.mockResolvedValueOnce(new ArrayBuffer(0));
  expect(await digestSha256(file)).toEqual(sha256(file));
});
