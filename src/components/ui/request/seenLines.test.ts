import { expect, test } from 'vitest';
import { linesOutside, type Stretch, shownBetween, withStretch } from './seenLines';

/** A text of 400 lines in a window of 30, read at these places. */
function unseenAfter(places: readonly number[]): number {
  const looks = places.map((line): Stretch => [line * 20, (line + 30) * 20]);
  let seen: readonly Stretch[] = [];
  looks.forEach((look, index) => {
    const added = shownBetween(looks[index - 1] ?? null, look);
    if (added) seen = withStretch(seen, added);
  });
  return linesOutside(seen, 400 * 20, 20);
}

const scrolled = (from: number, to: number, step: number) =>
  Array.from({ length: Math.ceil((to - from) / step) + 1 }, (_, index) => Math.min(from + index * step, to));

test.each([
  ['only its end', [370, 370], 370],
  ['its start, then its end', [0, 0, 370, 370], 340],
  ['its end, then its start', [370, 370, 0, 0], 340],
  ['all, from its start', scrolled(0, 370, 25), 0],
  ['all, from its end', scrolled(0, 370, 10).reverse(), 0],
  ['its start, and what flew past', [0, ...scrolled(0, 370, 40), 370], 330],
  ['all, in two pieces', [...scrolled(200, 370, 10), ...scrolled(0, 190, 10)], 0],
  ['nothing yet', [0], 400],
])('%s: %j leaves %i lines', (_what, places, lines) => {
  expect(unseenAfter(places)).toBe(lines);
});
