/*
 * Checks through resolveCompressionInfo alone how the trigger is chosen, which colour and
 * percentage follow from it, and how counts are shortened.
 */
import { expect, test } from 'vitest';
import { resolveCompressionInfo } from './contextUsage';

const WINDOW = 200_000;
const [CALM, WARNING, RED] = ['#888', '#FF9500', '#FF3B30'];

// The two settings differ at the edge: a limit equal to the window is accepted, a threshold equal
// to it is not. The fallback is 200000 × 0.4 = 80000.
test.each([
  ['the limit of the machine, up to the whole window', { autoCompactTokenLimit: WINDOW }, WINDOW],
  ['the threshold, below the window', { compressionThreshold: 150_000 }, 150_000],
  ['two fifths of the window for a threshold at its end', { compressionThreshold: WINDOW }, 80_000],
  ['two fifths of the window for a limit beyond it', { autoCompactTokenLimit: WINDOW + 1 }, 80_000],
])('a conversation is compressed at %s', (_name, fields, expected) => {
  const info = resolveCompressionInfo({ contextWindowTokens: WINDOW, ...fields }, CALM);
  expect(info?.compressionThreshold).toBe(expected);
});

// The warning starts at 80000 × 0.85 = 68000, and the trigger itself is already red. The
// percentage is of the window: 80000 of 200000 is 40.
test.each([
  [67_999, CALM, 34],
  [68_000, WARNING, 34],
  [80_000, RED, 40],
])('%i tokens of a trigger of 80000 show in %s', (contextTokens, color, percentage) => {
  const info = resolveCompressionInfo({ contextWindowTokens: WINDOW, contextTokens }, CALM);
  expect(info).toMatchObject({ color, percentage, contextTokens });
});

// The unit is picked before rounding, so 999999 becomes "1000K" and not "1.0M".
test.each([
  [950, '950'],
  [999_999, '1000K'],
  [1_000_000, '1.0M'],
  [1_250_000, '1.3M'],
  [12_345_678, '12M'],
])('%i tokens are written as %s', (contextTokens, expected) => {
  const info = resolveCompressionInfo({ contextWindowTokens: WINDOW, contextTokens }, CALM);
  expect(info?.text).toBe(`${expected}/200K`);
});

test('there is no usage without a window, or with a value that is no number', () => {
  expect(resolveCompressionInfo({ contextTokens: 10 }, CALM)).toBeNull();
  const usage = { contextWindowTokens: WINDOW, contextTokens: Number.NaN };
  expect(resolveCompressionInfo(usage, CALM)).toBeNull();
});
