/*
 * Checks how version texts are split, ordered and held against the minimum, malformed ones
 * included.
 */
import { expect, test } from 'vitest';
import { compareVersions, isVersionSupported, parseVersion } from './versions';

// Parts compare as numbers, so 10 beats 9. The x becomes NaN, which decides nothing, so 1 against
// 2 does.
test.each([
  ['1.10.0', '1.9.9', 1],
  ['1.2', '1.2.0', 0],
  ['2.0.0-beta.1', '2.0.0', 0],
  ['1.x.1', '1.3.2', -1],
])('%s against %s gives %i', (a, b, order) => expect(compareVersions(a, b)).toBe(order));

test('versions are read in three parts, and compared with the oldest supported one', () => {
  expect(parseVersion('1.2.3-rc.1')).toEqual({ major: 1, minor: 2, patch: 3 });
  expect(['1.2', '1.x.3', ''].map(parseVersion)).toEqual([null, null, null]);
  expect(['0.10.0', '0.9.12', ''].map((version) => isVersionSupported(version))).toEqual([
    true,
    false,
    false,
  ]);
});
