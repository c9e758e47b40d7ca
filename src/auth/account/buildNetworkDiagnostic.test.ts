import { expect, test } from 'vitest';
import { buildNetworkDiagnostic } from './buildNetworkDiagnostic';

const CLOUD = {
  error: 'Failed to fetch',
  regionMode: 'cn',
  isPrivateDeployment: false,
  isWebDeployment: false,
} as const;

test.each([
  [{}, 'global'],
  [{ regionMode: 'global' }, 'cn'],
  [{ regionMode: 'custom' }, null],
  [{ isPrivateDeployment: true }, null],
  [{ isWebDeployment: true }, null],
] as const)('with %j the other region is %s', (input, alternateRegion) => {
  expect(buildNetworkDiagnostic({ ...CLOUD, ...input })).toMatchObject({
    alternateRegion,
    canSwitchRegion: alternateRegion !== null,
    hint: alternateRegion ? expect.stringContaining('region') : expect.not.stringContaining('region'),
  });
});

test("a failure that is not the network's has no diagnosis", () => {
  expect(buildNetworkDiagnostic({ ...CLOUD, error: 'Wrong password' })).toBeNull();
});
