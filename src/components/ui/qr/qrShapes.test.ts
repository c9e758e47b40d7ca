/*
 * Compares the SVG paths of a few dark modules with expected strings. A size of 250 for 21 modules
 * and a margin of 2 on each side makes a module 10 wide.
 */
import { expect, test } from 'vitest';
import type { QRMatrix } from './qrMatrix';
import { qrShapes } from './qrShapes';

/** The shapes of a code of 21 modules a side, with the given ones dark and a module size of 10. */
function modules(...dark: [number, number][]): string[] {
  const isDark = (x: number, y: number) => dark.some(([atX, atY]) => atX === x && atY === y);
  const matrix: QRMatrix = {
    size: 21,
    getNeighbors: (x, y) => ({
      current: isDark(x, y),
      top: isDark(x, y - 1),
      bottom: isDark(x, y + 1),
      left: isDark(x - 1, y),
      right: isDark(x + 1, y),
    }),
  };
  // The split keeps each `M`, so there is one string for each module, and an empty path gives one
  // empty string.
  return qrShapes(matrix, 250).modules.split(/(?=M)/);
}

test('a single module is a dot, one between others is a square, and an end is round on its free side', () => {
  const corner = 'a2.5 2.5 0 0 1 ';
  // The module starts at (10 + 2) × 10 − 0.5 = 119.5 and is 11 wide with the overlap. Two radii of
  // 2.5 leave straight sides of 6.
  expect(modules([10, 10])).toEqual([
    `M119.5 122${corner}2.5 -2.5h6${corner}2.5 2.5v6${corner}-2.5 2.5h-6${corner}-2.5 -2.5z`,
  ]);
  // Paths come row by row, so the module at (10, 9) is first and is skipped here.
  const [, left, middle] = modules([10, 9], [9, 10], [10, 10], [11, 10], [10, 11]);
  expect(middle).toBe('M119.5 119.5h11v11h-11z');
  expect(left).toBe(`M109.5 122${corner}2.5 -2.5h8.5v11h-8.5${corner}-2.5 -2.5z`);
});

test('the corners contain only the locator patterns, whatever the matrix says', () => {
  expect(modules([0, 0], [6, 6], [14, 6], [20, 0], [0, 14], [6, 20])).toEqual(['']);
  expect(modules([7, 6], [13, 6], [14, 7], [6, 13], [7, 20], [20, 20])).toHaveLength(6);
});
