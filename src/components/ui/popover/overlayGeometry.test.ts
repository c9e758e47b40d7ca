/*
 * Checks the arithmetic that limits popovers and toasts to a part of the window. The cases cover
 * size limits, the sidebar, safe-area insets, and frames that are empty or not yet measured.
 */
import { expect, test } from 'vitest';
import {
  clampPopoverSize,
  frameForAnchor,
  POPOVER_SIZES,
  popoverViewport,
  resolveBounds,
  toastFrameStyle,
} from './overlayGeometry';

const rect = (x: number, width: number, height = 800) => ({ x, y: 0, width, height });

// In the second row, 200 − 32 = 168 is raised to the minimum of 220, and 625 × 0.56 gives 350. In
// the last, 300 − 48 = 252 lies within the limits, and 210.5 is rounded up to 211.
test.each([
  ['machineSelector', 390, 844, { width: 320, maxHeight: 420 }],
  ['machineSelector', 200, 625, { width: 220, maxHeight: 350 }],
  ['quota', 390, 844, { width: 280, maxHeight: 420 }],
  ['sessionSources', 390, 844, { width: 280, maxHeight: 360 }],
  ['quota', 300, 421, { width: 252, maxHeight: 211 }],
] as const)('a popover of the kind %s in a frame of %i × %i', (kind, width, height, size) => {
  expect(clampPopoverSize(rect(0, width, height), POPOVER_SIZES[kind])).toEqual(size);
});

test('a popover extends over the sidebar only if its control is there', () => {
  const frame = rect(260, 700);
  expect(frameForAnchor(frame, rect(40, 100))).toEqual(rect(0, 960));
  // An anchor exactly at the frame's left edge is not in the sidebar, so the same frame object
  // comes back.
  expect(frameForAnchor(frame, rect(260, 100))).toBe(frame);
  expect(frameForAnchor(rect(260, 0), rect(40, 100)).width).toBe(0);
});

test('the area for popovers excludes the insets, and never has a negative size', () => {
  const [window, insets] = [
    { width: 390, height: 800 },
    { left: 0, top: 47, right: 0, bottom: 34 },
  ];
  expect(popoverViewport(rect(0, 390), window, insets, 8)).toEqual({
    left: 8,
    top: 55,
    right: 382,
    bottom: 758,
  });
  // The right edge would be 110 − 8 = 102, left of the left edge at 108, so it is raised to 108
  // and the width becomes zero.
  expect(popoverViewport(rect(100, 10), window, insets, 8)).toMatchObject({ left: 108, right: 108 });
});

test('frames are in window pixels, and an unmeasured or empty one is replaced by the whole width', () => {
  const window = rect(0, 1000);
  expect(resolveBounds(rect(100, 200), 500, 2, window)).toEqual(rect(200, 400, 1600));
  expect(resolveBounds(rect(100, 200), 0, 2, window)).toBe(window);
  expect([toastFrameStyle(rect(100, 200)), toastFrameStyle(rect(100, 0))]).toEqual([
    { left: 100, width: 200 },
    { left: 0, right: 0 },
  ]);
});
