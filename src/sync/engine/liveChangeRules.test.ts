import { expect, test } from 'vitest';
import { classifyLiveStreamEcho, shouldApplyRelayedDaemonNotification } from './liveChangeRules';

test.each([
  [
    { isTauri: false, sourceMachineId: 'm', localMachineId: 'm', relayLoopback: true },
    'accept-no-native-path',
  ],
  [{ isTauri: true, sourceMachineId: '', relayLoopback: true }, 'drop-relay-loopback'],
  [{ isTauri: true, sourceMachineId: '', localMachineId: 'm' }, 'accept-unknown-source'],
  [{ isTauri: true, sourceMachineId: 'other', localMachineId: 'm' }, 'accept-remote-source'],
  [{ isTauri: true, sourceMachineId: 'm', localMachineId: 'm' }, 'drop-local-echo'],
  [{ isTauri: true, sourceMachineId: 'm', localMachineId: null }, 'drop-unresolved-identity'],
])('the notice %j: %s', (notice, verdict) => {
  expect(classifyLiveStreamEcho(notice)).toBe(verdict);
  expect(shouldApplyRelayedDaemonNotification(notice)).toBe(verdict.startsWith('accept'));
});
