import { expect, test } from 'vitest';
import { createResampler } from './resampler';

const BLOCK = 6144;
const SECONDS = 2;

/** The mean square of a tone after it went through in blocks, and the number of samples that came out. */
function resampleTone(fromRate: number, toRate: number, hertz: number) {
  const resample = createResampler(fromRate, toRate);
  const tone = Float32Array.from({ length: fromRate * SECONDS }, (_, at) =>
    Math.sin((2 * Math.PI * hertz * at) / fromRate),
  );
  const samples: number[] = [];
  for (let at = 0; at < tone.length; at += BLOCK) samples.push(...resample(tone.subarray(at, at + BLOCK)));
  const middle = samples.slice(1000, -1000);
  const jump = Math.max(...middle.slice(1).map((sample, at) => Math.abs(sample - (middle[at] ?? 0))));
  return {
    count: samples.length,
    power: middle.reduce((sum, sample) => sum + sample ** 2, 0) / middle.length,
    jump,
  };
}

test.each([48_000, 44_100, 24_000, 8000])(
  'from %i samples a second, a voice passes unchanged',
  (fromRate) => {
    const { count, power, jump } = resampleTone(fromRate, 16_000, 440);
    expect(Math.abs(count - 16_000 * SECONDS)).toBeLessThan(50);
    expect(power).toBeCloseTo(0.5, 2);
    // Where two blocks meet there is no step.
    expect(jump).toBeLessThan((2 * Math.PI * 440 * 1.05) / 16_000);
  },
);

test('what the new rate can not carry is silent, not noise', () => {
  expect(resampleTone(48_000, 16_000, 10_000).power).toBeLessThan(1e-5);
});
