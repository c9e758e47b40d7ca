import { expect, test } from 'vitest';
import { hasPassedFor, noteTime, nowOf } from './otherClocks';

test('a deadline passes by the clock of its machine, and never while that is unknown', () => {
  const now = Date.now();
  const theirs = now - 3_600_000;
  // Nothing has been noted for `m1` yet, so even a deadline an hour ago doesn't count as passed.
  expect(hasPassedFor('m1', theirs, now)).toBe(false);
  noteTime('m1', theirs);
  expect(nowOf('m1') - theirs).toBeLessThan(1000);
  // The clock of `m1` now runs an hour behind, so it shows about `theirs`.
  expect([-1000, 60_000].map((leftMs) => hasPassedFor('m1', theirs + leftMs, now))).toEqual([true, false]);
  expect([nowOf('m2', now), nowOf(null, now), hasPassedFor('m2', theirs, now)]).toEqual([now, now, false]);
});
