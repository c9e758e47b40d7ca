// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { setPresenceTransportConnected, thawPresenceClock } from '@/sync/machines/machinePresence';
import { drawHook } from '@/utils/drawHook.fixture';
import { installEnginePort } from './enginePort';
import {
  useAllMachines,
  useDaemonCapabilityStatus,
  useFromMachines,
  useIsMachineOnline,
  useMachineFilter,
} from './machineHooks';
import { storage } from './storage';
import { targetMachineId } from './targetMachine';
import type { Machine } from './types';

const MINUTE_MS = 60_000;

const machine = (id: string, createdAt: number, activeAt: number): Machine => ({
  id,
  createdAt,
  activeAt,
  seq: 1,
  updatedAt: 1,
  active: true,
  metadata: null,
  metadataVersion: 1,
  hostState: null,
  hostStateVersion: 0,
});

const { applyMachines, applyReady, applyDaemonInfo, applyLocalSettings, setLocalMachineId } =
  storage.getState();

// Only `Date` is faked, so real timers keep running for React. `applyReady` is needed before each
// test because the sorted list stays empty until the data is ready, and one test below switches
// that off.
beforeEach(() => {
  vi.useFakeTimers({ now: 0, toFake: ['Date'] });
  applyReady();
});

test('the first list after a gap is sorted by its own heartbeats, not by those known before', () => {
  setPresenceTransportConnected(false);
  const machines = drawHook(() => useAllMachines().map(({ id }) => id));
  vi.setSystemTime(10 * MINUTE_MS);
  setPresenceTransportConnected(true);
  // Both steps share one `act`, so the hook renders once with the thawed clock and the new list
  // together.
  act(() => {
    thawPresenceClock(Date.now());
    applyMachines([machine('gone', 3, 0), machine('old', 1, Date.now()), machine('new', 2, Date.now())]);
  });
  // `gone` was created last, but its heartbeat is ten minutes old, so it ranks as offline and
  // comes after the two online machines. Of those, `new` was created later and comes first.
  expect(machines.results).toEqual([[], ['new', 'old', 'gone']]);
  machines.unmount();
});

test('a heartbeat renders only what shows the whole record', () => {
  const show = (activeAt: number) => applyMachines([machine('a', 1, activeAt)], true);
  show(0);
  const ids = drawHook(() => useFromMachines((machines) => machines.map(({ id }) => id)));
  const records = drawHook(() => useAllMachines());
  act(() => show(1));
  // The second `show` creates a new record with another `activeAt`. The list of ids is still equal
  // item by item, so its hook doesn't render, whereas the list of records differs.
  expect([ids.results.length, records.results.length]).toEqual([1, 2]);
  ids.unmount();
  records.unmount();
});

test('a screen works on its own machine, else on the chosen one, else on this device', () => {
  const ensureLocalMachineId = vi.fn();
  installEnginePort({ ensureLocalMachineId });
  applyMachines([machine('a', 1, 0), machine('b', 2, 0), machine('c', 3, 0)], true);
  const filter = drawHook(() => useMachineFilter().machineId);
  act(() => setLocalMachineId('a'));
  act(() => applyLocalSettings({ selectedMachineIdFilter: 'b' }));
  filter.draw(() => useMachineFilter({ routeMachineId: 'elsewhere' }).machineId);
  // With nothing chosen and no local machine, the newest one, `c`, is taken. Then this device and
  // after it the chosen machine take precedence, and the route's id wins although no such machine
  // is in the list.
  expect(filter.results).toEqual(['c', 'a', 'b', 'elsewhere']);
  // The effect runs when the component mounts and not at its later renders.
  expect(ensureLocalMachineId).toHaveBeenCalledOnce();
  filter.unmount();
});

test('until the server has listed the machines, only this computer is chosen', () => {
  storage.setState({ isDataReady: false });
  applyMachines([machine('here', 1, 0), machine('there', 2, 0)], true);
  setLocalMachineId('here');
  // Mounts the hook afresh for each choice and returns its first result beside that of
  // `targetMachineId`, which has to agree on the same state.
  const chosen = (selectedMachineIdFilter: string | null) => {
    applyLocalSettings({ selectedMachineIdFilter });
    const filter = drawHook(() => useMachineFilter().machineId);
    filter.unmount();
    return [filter.results[0], targetMachineId(storage.getState())];
  };
  expect(chosen(null)).toEqual(['here', 'here']);
  expect(chosen('here')).toEqual(['here', 'here']);
  // `there` is in the store, but only this computer may be offered yet. As another machine was
  // chosen, the result is undefined instead of a silent switch to `here`.
  expect(chosen('there')).toEqual([undefined, undefined]);
});

test('what a machine can do is unknown until its daemon has answered', () => {
  const status = drawHook(() => useDaemonCapabilityStatus('a', 'reactions'));
  // An empty list is an answer too, so the status turns from unknown to unsupported.
  act(() => applyDaemonInfo('a', { version: '1', capabilities: [] }));
  act(() => applyDaemonInfo('a', { version: '2', capabilities: ['reactions'] }));
  expect(status.results).toEqual(['unknown', 'unsupported', 'supported']);
  status.unmount();
});

test('a machine counts as online by its heartbeats, and this computer without them', () => {
  applyMachines([machine('own', 1, 0), machine('other', 2, 0)], true);
  setLocalMachineId('own');
  vi.setSystemTime(2 * MINUTE_MS);
  // The hook is called for three ids in a fixed order, which keeps the order of hooks the same at
  // each render.
  const online = drawHook(() => ['own', 'other', 'unknown'].map(useIsMachineOnline));
  // Both heartbeats are two minutes old. `own` still counts as online because it is the local
  // machine, `other` doesn't, and an id without a record gives null.
  expect(online.results).toEqual([[true, false, null]]);
  online.unmount();
});
