import { expect, test } from 'vitest';
import { pickFeature } from './featureGates';

const daemon = (...capabilities: string[]) => ({ version: '1', capabilities });

type Case = {
  machineId: string | null | undefined;
  localMachineId?: string | null;
  accountFeatures: Record<string, boolean> | null;
  open: boolean;
};

test.each<Case>([
  { machineId: 'own', accountFeatures: { video: false }, open: true },
  { machineId: 'far', accountFeatures: { video: false }, open: false },
  { machineId: 'far', accountFeatures: { other: false }, open: true },
  { machineId: 'old', accountFeatures: null, open: false },
  { machineId: undefined, accountFeatures: null, open: true },
  { machineId: null, localMachineId: null, accountFeatures: null, open: true },
  { machineId: null, localMachineId: null, accountFeatures: { video: false }, open: false },
])(
  '$machineId with $accountFeatures: $open',
  ({ machineId, localMachineId = 'own', accountFeatures, open }) => {
    const daemonInfoByMachine = new Map([
      ['old', daemon()],
      ['own', daemon('video')],
      ['far', daemon('video')],
    ]);
    const state = { localMachineId, accountFeatures, daemonInfoByMachine };
    expect(pickFeature(state, 'video', machineId)).toBe(open);
  },
);
