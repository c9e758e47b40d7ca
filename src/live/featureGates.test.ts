/*
 * Runs `featureBlockReason` over a table of machines and account switches, with three daemons of
 * which only `old` lacks `video`.
 */
import { expect, test } from 'vitest';
import { type FeatureBlockReason, featureBlockReason } from './featureGates';

const daemon = (...capabilities: string[]) => ({ version: '1', capabilities });

type Case = {
  machineId: string | null | undefined;
  /**
   * Left out, it becomes 'own'. A device without a machine needs an explicit null, since a default
   * replaces only undefined.
   */
  localMachineId?: string | null;
  accountFeatures: Record<string, boolean> | null;
  reason: FeatureBlockReason;
};

// `own` is this device's machine, so the switch that blocks `far` does not apply to it. With both
// ids null, one daemon that offers `video` is enough, but the account's switch still counts.
test.each<Case>([
  { machineId: 'own', accountFeatures: { video: false }, reason: 'none' },
  { machineId: 'far', accountFeatures: { video: false }, reason: 'account-not-allowed' },
  { machineId: 'far', accountFeatures: { other: false }, reason: 'none' },
  { machineId: 'old', accountFeatures: null, reason: 'daemon-off' },
  { machineId: undefined, accountFeatures: null, reason: 'none' },
  { machineId: null, localMachineId: null, accountFeatures: null, reason: 'none' },
  { machineId: null, localMachineId: null, accountFeatures: { video: false }, reason: 'account-not-allowed' },
])(
  '$machineId with $accountFeatures: $reason',
  ({ machineId, localMachineId = 'own', accountFeatures, reason }) => {
    const daemonInfoByMachine = new Map([
      ['old', daemon()],
      ['own', daemon('video')],
      ['far', daemon('video')],
    ]);
    const state = { localMachineId, accountFeatures, daemonInfoByMachine };
    expect(featureBlockReason(state, 'video', machineId)).toBe(reason);
  },
);
