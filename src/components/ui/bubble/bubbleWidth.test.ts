import { expect, test } from 'vitest';
import { wobbaBubbleFillsColumn, wobbaBubbleMaxWidth } from './bubbleWidth';

test('a bubble takes its share of the column, up to a limit', () => {
  const columns = [390, 414, 768, 785, 1200, 32, -1, Number.NaN, Number.POSITIVE_INFINITY];
  expect(columns.map(wobbaBubbleMaxWidth)).toEqual([304, 324.5, 625.5, 640, 640, 0, 0, 0, 0]);
});

test.each([
  ['Look:\n ``` ui \n{}', true],
  ['```md\n```ui\n```', false],
  ['```md\n```\n```html-widget', true],
  ['```UI', false],
  ['````ui', false],
])('%j fills its bubble: %s', (text, fills) => expect(wobbaBubbleFillsColumn(text)).toBe(fills));
