import { expect, test } from 'vitest';
import {
  clampDockedBrowserPaneWidth,
  clampSidebarWidth,
  clampStoredBrowserPaneWidth,
  defaultSidebarWidth,
  densityForWidth,
  measuredWidth,
} from './layoutMetrics';

test.each([
  ['the most', 600, 1440, 520],
  ['the least', 100, 1440, 250],
  ['its share of a narrow shell', 400, 700, 315],
  ['the least, also without the room', 300, 500, 250],
  ['whole units', 260.5, 1000, 261],
])('a sidebar gets %s', (_what, width, shellWidth, result) => {
  expect(clampSidebarWidth(width, shellWidth)).toBe(result);
});

test('a sidebar without a stored width takes its share of the shell', () => {
  expect([600, 800, 1000, 1440, 2000].map(defaultSidebarWidth)).toEqual([250, 250, 300, 432, 520]);
});

test('a browser pane leaves the main column its minimum width, but never shrinks below its own minimum', () => {
  expect(clampDockedBrowserPaneWidth(1000, 1200)).toBe(880);
  expect(clampDockedBrowserPaneWidth(700, 700)).toBe(460);
  expect([300, 2500].map((width) => clampDockedBrowserPaneWidth(width))).toEqual([460, 1920]);
  expect([100, 459.5, 2000.4].map(clampStoredBrowserPaneWidth)).toEqual([280, 460, 1920]);
});

test('the density increases at its breakpoints', () => {
  expect([599.9, 600, 1023, 1024].map(densityForWidth)).toEqual(['compact', 'regular', 'regular', 'wide']);
});

test('a hidden view and a rounding difference do not change the measured width', () => {
  expect([measuredWidth(null, 0), measuredWidth(700, 0), measuredWidth(700, 700.4)]).toEqual([
    null,
    700,
    700,
  ]);
  expect([measuredWidth(null, 700), measuredWidth(700, 701)]).toEqual([700, 701]);
});
