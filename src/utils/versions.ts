/** Compares the dotted version numbers of the command-line host and of plugins; what follows a hyphen doesn't count. */

/** Older hosts lack operations that the app relies on. */
export const MINIMUM_CLI_VERSION = '0.10.0';

export function compareVersions(a: string, b: string): -1 | 0 | 1 {
  const [left, right] = [partsOf(a), partsOf(b)];
  for (let at = 0; at < Math.max(left.length, right.length); at++) {
    const difference = (left[at] ?? 0) - (right[at] ?? 0);
    // Parts that are no numbers count as equal.
    if (difference > 0) return 1;
    if (difference < 0) return -1;
  }
  return 0;
}

export function isVersionSupported(version: string, minimum: string = MINIMUM_CLI_VERSION): boolean {
  return version !== '' && compareVersions(version, minimum) >= 0;
}

/** Null unless all three are there. */
export function parseVersion(version: string): { major: number; minor: number; patch: number } | null {
  const [major = Number.NaN, minor = Number.NaN, patch = Number.NaN] = partsOf(version);
  return Number.isNaN(major + minor + patch) ? null : { major, minor, patch };
}

function partsOf(version: string): number[] {
  return (version.split('-')[0] ?? '').split('.').map(Number);
}
