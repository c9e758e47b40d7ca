/** Describes a device's measurements, in the groups of the device information. */
import type { PlatformName } from '@/platform/runningApp';
import { calculateDeviceDimensions, type DeviceType } from '@/utils/deviceClass';
import { asJsonObject } from '@/utils/json';
import { trimmedField } from '@/utils/trimmedField';

type Size = { width: number; height: number };

/** All sizes are in points. */
export type DeviceFacts = {
  /**
   * The area the app occupies, which can be smaller than the screen, as in split view. The aspect
   * ratio is its height divided by its width: 800 / 360 gives 2.222.
   */
  window: Size;
  /**
   * The whole display. The inches and the physical pixels are calculated from this, not from the
   * window.
   */
  screen: Size;
  /**
   * Physical pixels for each point. A screen 360 points wide at a ratio of 2.625 has 945 pixels.
   */
  pixelRatio: number;
  insets: Record<'top' | 'bottom' | 'left' | 'right', number>;
  deviceType: DeviceType;
  isMac: boolean;
  headerHeight: number;
  maxWidth: number;
  platform: PlatformName;
  /** The API level on Android. Undefined in browsers. */
  platformVersion: string | number | undefined;
  /** The app's configuration. */
  manifest: Record<string, unknown>;
};

/**
 * Pairs of title and finished text. DeviceInfo uses the titles as keys, so they must not repeat
 * within a group.
 */
type Rows = readonly (readonly [title: string, value: string])[];

/**
 * Android defines its density-independent pixel as 1/160 inch. The same number is applied on every
 * platform, so the sizes in inches are estimates, not measurements.
 */
const POINTS_PER_INCH = 160;
const MISSING = 'N/A';

/**
 * Depends on nothing but its argument, which lets the tests describe a device without running on
 * one.
 */
export function deviceInfoRows(facts: DeviceFacts): { title: string; rows: Rows }[] {
  const { window, screen, pixelRatio, insets, platform, manifest } = facts;
  // For a screen of 360 by 800 points, the sides are 360 / 160 = 2.25 and 800 / 160 = 5 inches.
  // The diagonal is the root of 2.25² + 5², about 5.48, which the detection row rounds to 5.5.
  const { widthInches, heightInches, diagonalInches } = calculateDeviceDimensions({
    widthPoints: screen.width,
    heightPoints: screen.height,
    pointsPerInch: POINTS_PER_INCH,
  });
  // The version is a number on Android and a string on iOS, and rows hold text. Android shows the
  // same text a second time as its API level.
  const platformVersion = String(facts.platformVersion ?? MISSING);
  return [
    {
      title: 'Safe Area Insets',
      rows: [
        ['Top', `${insets.top}px`],
        ['Bottom', `${insets.bottom}px`],
        ['Left', `${insets.left}px`],
        ['Right', `${insets.right}px`],
      ],
    },
    {
      title: 'Device Detection',
      rows: [
        ['Device Type', facts.deviceType === 'tablet' ? 'Tablet' : 'Phone'],
        ['Detection Method', `${diagonalInches.toFixed(1)}" diagonal`],
        ['Mac Catalyst', facts.isMac ? 'Yes' : 'No'],
        ['Header Height', `${facts.headerHeight} points`],
        ['Diagonal Size', `${diagonalInches.toFixed(2)} inches`],
        ['Width (inches)', `${widthInches.toFixed(2)}"`],
        ['Height (inches)', `${heightInches.toFixed(2)}"`],
        ['Pixel Density', `${pixelRatio}x`],
        ['Points per Inch', String(POINTS_PER_INCH)],
        ['Layout Max Width', `${facts.maxWidth}px`],
      ],
    },
    {
      title: 'Screen Dimensions',
      rows: [
        ['Window Width', `${window.width} points`],
        ['Window Height', `${window.height} points`],
        ['Screen Width', `${screen.width} points`],
        ['Screen Height', `${screen.height} points`],
        ['Physical Pixels (width)', `${Math.round(screen.width * pixelRatio)}px`],
        ['Physical Pixels (height)', `${Math.round(screen.height * pixelRatio)}px`],
        ['Aspect Ratio', (window.height / window.width).toFixed(3)],
      ],
    },
    {
      title: 'Platform Info',
      rows: [
        ['Platform', platform],
        ['Version', platformVersion],
        ...(platform === 'android' ? [['API Level', platformVersion] as const] : []),
      ],
    },
    {
      title: 'App Info',
      rows: [
        ['App Version', trimmedField(manifest, 'version') ?? MISSING],
        ['SDK Version', trimmedField(manifest, 'sdkVersion') ?? MISSING],
        ['Build Number', buildNumber(manifest)],
      ],
    },
  ];
}

function buildNumber({ ios, android }: Record<string, unknown>): string {
  // The Android version code is a number in the configuration, so it goes through String: 41
  // becomes "41". With neither platform configured, the result is the text for missing values.
  return trimmedField(ios, 'buildNumber') ?? String(asJsonObject(android).versionCode ?? MISSING);
}
