/*
 * Checks the cache percentages, the short token counts and the totals by model, with rows parsed
 * by the schema as a machine's answer would be.
 */
import { expect, test } from 'vitest';
import {
  cacheHitPercent,
  formatUsageTokens,
  LocalUsageSchema,
  missCostPercent,
  modelTotals,
} from './localUsage';

const counters = (input: number, cacheRead = 0, cacheCreation = 0, output = 0) => ({
  input,
  output,
  cacheRead,
  cacheCreation,
});

// For the mixture, misses cost 2000 + 1.25 × 2000 = 4500 and reads 0.1 × 6000 = 600, so 4500 /
// 5100 gives 88.2.
test.each([
  ['a mixture', counters(2000, 6000, 2000), 60, 88.2],
  ['cache reads alone', counters(0, 10), 100, 0],
  ['nothing from a cache', counters(10), 0, 100],
  ['output alone', counters(0, 0, 0, 10), null, null],
])('how %s is rated', (_case, used, hits, misses) => {
  expect([cacheHitPercent(used), missCostPercent(used)]).toEqual([hits, misses]);
});

// The unit is chosen before rounding: 999,950 is below a million and so stays in K.
test.each([
  [999, '999'],
  [1000, '1.0K'],
  [12_345, '12.3K'],
  [999_949, '999.9K'],
  [999_950, '1000.0K'],
  [1_000_000, '1.00M'],
  [1_234_567, '1.23M'],
])('%d tokens read %s', (tokens, text) => {
  expect(formatUsageTokens(tokens)).toBe(text);
});

test('models are summed up over the profiles where the machine does not count them itself', () => {
  const byProfile = [
    {
      profileId: 'a',
      models: [
        { model: 'small', ...counters(1) },
        { model: 'shared', ...counters(5) },
      ],
    },
    { profileId: 'b', models: [{ model: 'shared', ...counters(0, 2, 0, 3) }] },
  ];
  // An empty `byModel` leads to the sum: 'shared' has 5 + 2 + 3 = 10 tokens and goes before
  // 'small' with 1.
  const built = modelTotals(LocalUsageSchema.parse({ byProfile, byModel: [] }));
  expect(built).toEqual([
    { model: 'shared', calls: null, ...counters(5, 2, 0, 3) },
    { model: 'small', calls: null, ...counters(1) },
  ]);

  // Rows by model win over the profiles and keep their order; the entry that is no object is
  // dropped.
  const byModel = [{ model: 'small', calls: 2 }, { model: 'large', input: 9 }, 'no row'];
  expect(modelTotals(LocalUsageSchema.parse({ byProfile, byModel }))).toMatchObject([
    { model: 'small', calls: 2 },
    { model: 'large', calls: null, input: 9 },
  ]);
});
