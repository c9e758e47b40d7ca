/*
 * Checks the size rules at their limits and through to the result: sizes in points become a
 * diagonal, which decides the device type, and that in turn helps to decide the shell. Header
 * heights are checked apart from this.
 */
import { expect, test } from 'vitest';
import {
  calculateDeviceDimensions,
  calculateHeaderHeight,
  determineDeviceType,
  determineShellLayout,
  isNativeTabletDevice,
} from './deviceClass';

const diagonal = (widthPoints: number, heightPoints: number) =>
  calculateDeviceDimensions({ widthPoints, heightPoints }).diagonalInches;

test('nine inches make a tablet, but not of an iPad', () => {
  // 864 and 1152 points are 5.4 and 7.2 inches, whose diagonal is exactly 9, the value at which
  // the two comparisons differ.
  const nineInches = diagonal(864, 1152);
  const typeOf = (platform: 'ios' | 'android', isPad: boolean, diagonalInches = nineInches) =>
    determineDeviceType({ diagonalInches, platform, isPad });
  expect(typeOf('android', false)).toBe('tablet');
  expect(typeOf('ios', true)).toBe('phone');
  expect(typeOf('ios', true, 9.01)).toBe('tablet');
  expect(isNativeTabletDevice({ platform: 'ios', isPad: true, screenDiagonalInches: nineInches })).toBe(true);
});

// At 160 points per inch the upright and the sideways tablet both measure about 9.4 inches, so
// only their orientation separates them. The browser windows measure about 9.3 and 7.6 inches.
test.each([
  ['a phone', 'android', 891, 411, 'stack'],
  ['a tablet on its side', 'android', 1280, 800, 'split'],
  ['a tablet held upright', 'android', 800, 1280, 'stack'],
  ['a large browser window, however high', 'web', 1000, 1100, 'split'],
  ['a small browser window', 'web', 1000, 700, 'stack'],
  ['a small window of the desktop host', 'desktop', 500, 400, 'split'],
] as const)('the shell of %s', (_where, place, windowWidth, windowHeight, shell) => {
  const platform = place === 'desktop' ? 'web' : place;
  const screenDiagonalInches = diagonal(windowWidth, windowHeight);
  expect(
    determineShellLayout({
      platform,
      isTauri: place === 'desktop',
      windowDiagonalInches: screenDiagonalInches,
      windowWidth,
      windowHeight,
      isTabletDevice: isNativeTabletDevice({ platform, isPad: false, screenDiagonalInches }),
    }),
  ).toBe(shell);
});

test.each([
  [56, { platform: 'android' }],
  [48, { platform: 'android', isLandscape: true }],
  [64, { platform: 'android', isLandscape: true, deviceType: 'tablet' }],
  [44, { platform: 'ios' }],
  [50, { platform: 'ios', isPad: true }],
  [56, { platform: 'web' }],
] as const)('a header is %i high on %o', (height, place) => {
  // Spread before `place`, so that each row names only what differs from an upright phone.
  const phone = { isLandscape: false, isPad: false, deviceType: 'phone', isMacCatalyst: false } as const;
  expect(calculateHeaderHeight({ ...phone, ...place })).toBe(height);
});
