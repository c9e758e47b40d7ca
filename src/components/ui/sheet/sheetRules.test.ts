import { expect, test } from 'vitest';
import {
  backdropOpacity,
  isDismissKey,
  sheetDragAxis,
  sheetPlacement,
  sheetReleaseDecision,
  trapFocusIndex,
} from './sheetRules';

test.each([
  ['down', 100, 0, 'close'],
  ['down', 99, 799, 'settle'],
  ['down', 16, 800, 'close'],
  ['down', 15, 2000, 'settle'],
  ['down', -40, 2000, 'settle'],
  ['right', 139, 0, 'settle'],
  ['right', 140, 0, 'close'],
] as const)(
  'let go after a drag %s of %i at %i a second, a sheet of 400 will %4$s',
  (axis, distance, velocity, decision) => {
    expect(sheetReleaseDecision({ axis, distance, velocity, size: 400 })).toBe(decision);
  },
);

test('a sheet that is not measured yet never closes by a drag', () => {
  expect(sheetReleaseDecision({ axis: 'down', distance: 500, velocity: 900, size: 0 })).toBe('settle');
});

test.each([
  ['too short a way', { dx: 9, dy: 9 }, null],
  ['down', { dx: 5, dy: 12 }, 'down'],
  ['down over scrolled content', { dx: 5, dy: 12, scrollTop: 20 }, null],
  ['up', { dx: 0, dy: -12 }, null],
  ['right', { dx: 12, dy: 5 }, 'right'],
  ['right where that is not allowed', { dx: 12, dy: 5, allowRight: false }, null],
  ['left', { dx: -12, dy: 0 }, null],
  ['askew', { dx: 10, dy: 10 }, 'down'],
])('a drag %s', (_way, drag, axis) => {
  expect(sheetDragAxis({ scrollTop: 0, allowRight: true, ...drag })).toBe(axis);
});

test('the focus wraps around, and enters from either end', () => {
  const moves = [
    [-1, 5, false],
    [-1, 5, true],
    [4, 5, false],
    [0, 5, true],
    [2, 5, true],
    [3, 0, false],
  ] as const;
  expect(moves.map(([from, count, backwards]) => trapFocusIndex(from, count, backwards))).toEqual([
    0, 4, 0, 4, 1, -1,
  ]);
});

test('the keys for going back close an overlay only with their modifier', () => {
  const key = (name: string, modifiers = {}) =>
    isDismissKey({ key: name, metaKey: false, altKey: false, ...modifiers });
  expect([key('Escape'), key('['), key('ArrowLeft')]).toEqual([true, false, false]);
  expect([key('[', { metaKey: true }), key('ArrowLeft', { altKey: true })]).toEqual([true, true]);
});

test('the backdrop fades with the sheet, but never completely', () => {
  const size = { width: 400, height: 200 };
  const opacity = [
    { x: 0, y: 50 },
    { x: 0, y: 200 },
    { x: 100, y: 0 },
    { x: 0, y: -9 },
  ].map((offset) => backdropOpacity(offset, size));
  expect(opacity).toEqual([0.75, 0.4, 0.75, 1]);
});

test('a split shell shows frames at the side and in the centre', () => {
  expect([
    sheetPlacement('route', true),
    sheetPlacement('picker', true),
    sheetPlacement('route', false),
  ]).toEqual(['side', 'center', 'bottom']);
});
