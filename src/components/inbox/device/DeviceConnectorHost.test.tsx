// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { DEVICE_CONNECTORS_CAPABILITY } from '@/sync/inbox/device/capabilities';
import { deviceConnectorId } from '@/sync/inbox/device/connectorIdentity';
import { publishAppEvent } from '@/sync/machines/appEvents';
import { machineRow } from '@/sync/personas/personas.fixture';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { DeviceConnectorHost } from './DeviceConnectorHost';

const machine = vi.spyOn(apiSocket, 'machineRPC').mockResolvedValue({ success: true });
const calls = () => machine.mock.calls.map(([machineId, method]) => `${machineId} ${method}`).sort();

/** Lets calls start that wait for others. */
const settle = () => act(async () => void (await new Promise((resolve) => setImmediate(resolve))));

const ask = (requestId: string) =>
  publishAppEvent('norvo:device-tool-request', {
    requestId,
    deviceId: deviceConnectorId(),
    capability: 'alarms',
    op: 'list_alarms',
  });

test('serves a machine that can use a phone, for as long as it is the chosen one', async () => {
  storage.setState({ isDataReady: true });
  storage.getState().applyMachines([machineRow('m')]);
  const host = drawHook(() => DeviceConnectorHost());
  ask('too early');
  await settle();
  expect(calls()).toEqual([]);

  const capabilities = [DEVICE_CONNECTORS_CAPABILITY];
  const daemon = { version: '1', capabilities };
  const daemonInfoByMachine = new Map(['m', 'other'].map((id) => [id, daemon]));
  act(() => storage.setState({ daemonInfoByMachine }));
  await settle();
  const caughtUp = ['m device-connector-sync', 'm device-tool-pending'];
  expect(calls()).toEqual(caughtUp);

  machine.mockClear();
  document.dispatchEvent(new Event('visibilitychange'));
  await settle();
  expect(calls()).toEqual(caughtUp);

  machine.mockClear();
  publishAppEvent('norvo:device-tool-request', 'nonsense');
  ask('live');
  await settle();
  expect(calls()).toEqual(['m device-connector-sync', 'm device-tool-result']);
  expect(machine.mock.calls[0]?.[2]).toMatchObject({ requestId: 'live', ok: false });

  // The chosen machine goes offline: another one must not get what the user allowed for this one.
  machine.mockClear();
  act(() => {
    storage.getState().applyLocalSettings({ selectedMachineIdFilter: 'm' });
    storage.getState().applyMachines([machineRow('m', false), machineRow('other')]);
  });
  await settle();
  expect(calls()).toEqual([]);

  host.unmount();
  ask('too late');
  document.dispatchEvent(new Event('visibilitychange'));
  await settle();
  expect(calls()).toEqual([]);
});
