/** Phone or tablet, which shell, how high a header: decided by platform and size alone. */
import type { PlatformName } from '@/platform/runningApp';

export type DeviceType = 'phone' | 'tablet';

/** "split" shows sidebar and content side by side, "stack" one screen at a time. */
export type ShellLayout = 'split' | 'stack';

/**
 * The density assumed when the caller gives none: 800 points count as 5 inches, whatever the real
 * screen measures.
 */
const POINTS_PER_INCH = 160;
const TABLET_MIN_INCHES = 9;

/**
 * The diagonal comes from both sides, so turning the device doesn't change it: 1280 by 800 points
 * are 8 by 5 inches, about 9.43 across.
 */
export function calculateDeviceDimensions({
  widthPoints,
  heightPoints,
  pointsPerInch = POINTS_PER_INCH,
}: {
  widthPoints: number;
  heightPoints: number;
  pointsPerInch?: number;
}) {
  const widthInches = widthPoints / pointsPerInch;
  const heightInches = heightPoints / pointsPerInch;
  return { widthInches, heightInches, diagonalInches: Math.hypot(widthInches, heightInches) };
}

export function determineDeviceType({
  diagonalInches,
  platform,
  isPad,
  tabletThresholdInches = TABLET_MIN_INCHES,
}: {
  diagonalInches: number;
  platform: PlatformName;
  isPad: boolean;
  tabletThresholdInches?: number;
}): DeviceType {
  // An iPad must exceed nine inches, while other devices need only reach the threshold.
  // `tabletThresholdInches` has no effect on an iPad.
  const isTablet =
    platform === 'ios' && isPad
      ? diagonalInches > TABLET_MIN_INCHES
      : diagonalInches >= tabletThresholdInches;
  return isTablet ? 'tablet' : 'phone';
}

/**
 * Every iPad counts here, even one that `determineDeviceType` calls a phone for its size. A
 * browser never does, so its shell depends on the window instead.
 */
export function isNativeTabletDevice({
  platform,
  isPad,
  screenDiagonalInches,
}: {
  platform: PlatformName;
  isPad: boolean;
  screenDiagonalInches: number;
}): boolean {
  switch (platform) {
    case 'ios':
      return isPad;
    case 'android':
      return determineDeviceType({ diagonalInches: screenDiagonalInches, platform, isPad }) === 'tablet';
    case 'web':
      return false;
  }
}

export function determineShellLayout({
  platform,
  isTauri,
  windowDiagonalInches,
  windowWidth,
  windowHeight,
  isTabletDevice,
}: {
  platform: PlatformName;
  isTauri: boolean;
  windowDiagonalInches: number;
  windowWidth: number;
  windowHeight: number;
  isTabletDevice: boolean;
}): ShellLayout {
  // Comes before any measuring, so even a tiny desktop window keeps its sidebar.
  if (isTauri) return 'split';
  // A browser window is judged by its diagonal alone and may be higher than wide. A native tablet
  // must be strictly wider than high, so a square window gets the stack.
  const isSplit =
    platform === 'web'
      ? determineDeviceType({ diagonalInches: windowDiagonalInches, platform, isPad: false }) === 'tablet'
      : isTabletDevice && windowWidth > windowHeight;
  return isSplit ? 'split' : 'stack';
}

export function calculateHeaderHeight({
  platform,
  isLandscape,
  isPad,
  deviceType,
  isMacCatalyst,
}: {
  platform: PlatformName;
  isLandscape: boolean;
  isPad: boolean;
  deviceType: DeviceType;
  isMacCatalyst: boolean;
}): number {
  // Must precede the switch, where the `ios` case would give 50 or 44 instead.
  if (isMacCatalyst) return 56;
  switch (platform) {
    case 'web':
      return 56;
    case 'android':
      // Tested before the orientation, so a tablet keeps 64 on its side as well.
      if (deviceType === 'tablet') return 64;
      return isLandscape ? 48 : 56;
    case 'ios':
      return isPad ? 50 : 44;
  }
}
