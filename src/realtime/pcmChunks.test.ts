/*
 * Checks the conversion of float samples to 16-bit blocks, and the sizes and bytes of the WAV file
 * made from such blocks.
 */
import { expect, test } from 'vitest';
import { appendFloat32PcmChunk, createPcmChunkBuffer, encodeWavFromPcmChunks } from './pcmChunks';

test('samples are kept within their range, and give a level', () => {
  const buffer = createPcmChunkBuffer();
  expect(appendFloat32PcmChunk(buffer, Float32Array.of(1.5, -2, 0.5), 2)).toBe(1);
  // Both samples have the size 0.05, so the level is 0.05 × 6. Stored, 1638.35 and -1638.4 lose
  // their fractions.
  expect(appendFloat32PcmChunk(buffer, Float32Array.of(0.05, -0.05))).toBeCloseTo(0.3);
  // A count of 0 adds no block, so the buffer below has two.
  expect(appendFloat32PcmChunk(buffer, Float32Array.of(1), 0)).toBe(0);
  expect(buffer).toEqual({
    chunks: [Int16Array.of(32_767, -32_768), Int16Array.of(1638, -1638)],
    sampleCount: 4,
  });
});

test('a WAV file holds as many samples as it says', () => {
  const chunks = [Int16Array.of(1, 2), Int16Array.of(3, 4)];
  const cut = Buffer.from(encodeWavFromPcmChunks(chunks, 3));
  // Three samples are 6 bytes: 44 + 6 in the file, 36 + 6 after the size field, and 16,000 × 2 per
  // second.
  expect([cut.length, cut.readUInt32LE(4), cut.readUInt32LE(28), cut.readUInt32LE(40)]).toEqual([
    50, 42, 32_000, 6,
  ]);
  expect(cut.toString('latin1', 0, 4) + cut.toString('latin1', 8, 16)).toBe('RIFFWAVEfmt ');
  expect([...cut.subarray(44)]).toEqual([1, 0, 2, 0, 3, 0]);
  // Only four samples exist, so the fifth stays zero.
  expect([...encodeWavFromPcmChunks(chunks, 5).subarray(50)]).toEqual([4, 0, 0, 0]);
});
