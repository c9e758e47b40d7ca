/*
 * Checks the two functions that prepare rows for the diagnostic screens, without rendering
 * anything. Helpers flatten the groups into one object from title to value, so a test names just
 * the rows it is about and toMatchObject ignores the rest. Device tests vary the facts of one
 * sample phone, while report tests start from an empty source and replace the parts they examine.
 */
import { expect, test } from 'vitest';
import type { AppConstantsSource } from '@/platform/appConstants';
import { readAppConstantsReport } from './appConstantsReport';
import { type DeviceFacts, deviceInfoRows } from './deviceInfoRows';

/**
 * The fractional pixel ratio makes the pixel rows a real calculation: 360 * 2.625 = 945.
 */
const PHONE: DeviceFacts = {
  window: { width: 360, height: 800 },
  screen: { width: 360, height: 800 },
  pixelRatio: 2.625,
  insets: { top: 24, bottom: 0, left: 0, right: 0 },
  deviceType: 'phone',
  isMac: false,
  headerHeight: 56,
  maxWidth: 800,
  platform: 'android',
  platformVersion: 35,
  manifest: { version: '1.2.0', android: { versionCode: 41 } },
};

/**
 * Titles alone are the keys here, so if two groups used the same title, the later value would
 * replace the earlier one.
 */
const deviceValues = (facts: DeviceFacts) =>
  Object.fromEntries(deviceInfoRows(facts).flatMap(({ rows }) => rows));

test('the device information describes the screen, and marks unknown values', () => {
  expect(deviceValues(PHONE)).toMatchObject({
    Top: '24px',
    'Detection Method': '5.5" diagonal',
    'Diagonal Size': '5.48 inches',
    'Physical Pixels (width)': '945px',
    'Aspect Ratio': '2.222',
    'API Level': '35',
    'SDK Version': 'N/A',
    'Build Number': '41',
  });
  // The measurements stay those of the phone. Only the platform, its version and the manifest
  // change, so the differences come from those.
  const browser = deviceValues({ ...PHONE, platform: 'web', platformVersion: undefined, manifest: {} });
  expect(browser).toMatchObject({ Version: 'N/A', 'Build Number': 'N/A' });
  // toMatchObject can't show that a row is absent, so this needs its own check.
  expect(browser).not.toHaveProperty('API Level');
});

/**
 * The spread is shallow: a test that passes `nativeModules` replaces all three modules and must
 * name each of them. Keys include the group's title because some rows, such as the embedded
 * launch, occur in two groups.
 */
function reportOf(source: Partial<AppConstantsSource>) {
  const nativeModules = { constants: null, updates: null, devLauncher: null };
  const groups = readAppConstantsReport({ constants: {}, nativeModules, isDevice: true, ...source }, {});
  const rows = groups.flatMap(({ title: group, rows }) =>
    rows.map((row) => [`${group}: ${row.title}`, 'value' in row ? row.value : row.data] as const),
  );
  return Object.fromEntries(rows);
}

// Each module covers a different case: a manifest with broken text, one found only in the second
// field, and no module at all.
test('manifests are read from objects and texts, and an invalid text shows its error', () => {
  const report = reportOf({
    nativeModules: {
      constants: { manifest: '{"name":' },
      updates: { manifestString: '{"id":"u1"}', isEmbeddedLaunch: false, channel: '' },
      devLauncher: null,
    },
  });
  // The parse error is matched loosely because its wording depends on the JavaScript engine.
  expect(report).toMatchObject({
    'Configuration from Constants API: Updates Manifest': { id: 'u1' },
    'Raw Native Module Manifests: Is Embedded Launch': 'No',
    'Raw Native Module Manifests: ExponentConstants Manifest': {
      parseError: expect.stringContaining('JSON'),
    },
    'Raw Manifest Strings: ExponentConstants Manifest (as text)': { raw: '{"name":' },
    'Updates Information: Channel': 'Not available',
    'Native Modules: EXDevLauncher': 'Not available',
  });
  // A null module is still listed with its status, but must not produce a manifest row.
  expect(report).not.toHaveProperty('Raw Native Module Manifests: EXDevLauncher Manifest');
});

test('a constant that throws when it is read does not hide the others', () => {
  // The getter throws when the report reads it, not when this object is created. The session ID
  // shows that later reads still work.
  const constants = {
    get manifest() {
      throw new Error('no manifest');
    },
    sessionId: 's1',
  };
  // The row of the unreadable constant remains, with undefined as its data.
  expect(reportOf({ constants })).toMatchObject({
    'Configuration from Constants API: Legacy Manifest (manifest)': undefined,
    'System Constants: Session ID': 's1',
    'System Constants: App Ownership': 'N/A',
  });
});
