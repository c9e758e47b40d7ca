import { expect, test } from 'vitest';
import { withoutKeyboard } from './fullWindow';

/** Each step is the page's size after a change, and whether a text field has the focus. */
type Step = [width: number, height: number, isTyping?: boolean];

test.each<[name: string, steps: Step[], expected: string]>([
  [
    'a keyboard opens in steps',
    [
      [1280, 690],
      [1280, 500, true],
      [1280, 360, true],
    ],
    '1280 × 690',
  ],
  [
    'it leaves in steps, after the field',
    [
      [1280, 690],
      [1280, 360, true],
      [1280, 500],
      [1280, 640],
    ],
    '1280 × 690',
  ],
  [
    'the window is lowered',
    [
      [1280, 690],
      [1280, 500],
    ],
    '1280 × 500',
  ],
  [
    'it is lowered, and a field then gets the focus',
    [
      [1280, 690],
      [1280, 500],
      [1280, 510, true],
    ],
    '1280 × 510',
  ],
  [
    'it becomes narrower while one types',
    [
      [1280, 690],
      [1280, 360, true],
      [600, 360, true],
    ],
    '600 × 360',
  ],
  [
    'it is rotated while one types',
    [
      [924, 1340],
      [924, 900, true],
      [1340, 500, true],
      [1340, 924],
    ],
    '1340 × 924',
  ],
])('%s', (_name, steps, expected) => {
  let [full, before] = [
    { width: 0, height: 0 },
    { width: 0, height: 0 },
  ];
  for (const [width, height, isTyping = false] of steps) {
    const page = { width, height };
    full = withoutKeyboard({ full, before, page, isTyping });
    before = page;
  }
  expect(`${full.width} × ${full.height}`).toBe(expected);
});
