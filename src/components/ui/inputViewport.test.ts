/*
 * Checks that a height cap is cut to whole lines plus padding, and which keys are reported.
 */
import { expect, test } from 'vitest';
import { inputViewport, mapInputKey } from './inputViewport';

const LINE_HEIGHT = 26;

// At scale 1.3, 104 remain for lines of 33.8, so 3 fit: 101.4 + 16 = 117.4. At scale 5, the one
// guaranteed line exceeds the cap.
test.each([
  [120, 1, 8, 120, 4],
  [120, 1.3, 8, 117.4, 3],
  [120, 0.85, 8, 120, 4],
  [120, 2.5, 8, 81, 1],
  [120, 5, 8, 146, 1],
  [60, 1, 0, 52, 2],
  [200, 1, 0, 182, 7],
])('a cap of %d at font scale %d and padding %d gives %d, %d lines', (cap, scale, padding, height, lines) => {
  const viewport = inputViewport(cap, LINE_HEIGHT, scale, padding, padding);
  expect(viewport.height).toBeCloseTo(height);
  expect(viewport.lines).toBe(lines);
});

test('a handler receives only the keys that have a meaning besides text', () => {
  const flags = { shiftKey: false, metaKey: false, ctrlKey: false };
  expect(mapInputKey({ key: 'Up' })).toEqual({ key: 'ArrowUp', ...flags });
  expect(mapInputKey({ key: 'Tab', shiftKey: true })).toEqual({ key: 'Tab', ...flags, shiftKey: true });
  // Every object inherits `toString`, so only own keys may count.
  expect(['a', 'F1', 'toString'].map((key) => mapInputKey({ key }))).toEqual([null, null, null]);
});
