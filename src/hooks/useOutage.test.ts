// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { create } from 'zustand';
import { machineRow } from '@/sync/personas/personas.fixture';
import {
  INITIAL_SOCKET_CONNECTION_DETAIL,
  type SocketConnectionDetail,
} from '@/sync/socket/connectionDetail';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { useIsMachineAway, useMachinePresence, useOutage } from './useOutage';

const useDetail = create<SocketConnectionDetail>(() => ({
  ...INITIAL_SOCKET_CONNECTION_DETAIL,
  enabled: true,
  status: 'connected',
}));
vi.mock('@/hooks/useSocketConnectionDetail', () => ({ useSocketConnectionDetail: () => useDetail() }));

afterEach(() => vi.useRealTimers());

test('an outage is reported only after the grace period, and the clock stops when it ends', () => {
  vi.useFakeTimers();
  const { results, unmount } = drawHook(useOutage);
  const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  const drop = () => act(() => useDetail.setState({ status: 'error', downSince: Date.now() }));
  const connect = () => act(() => useDetail.setState({ status: 'connected', downSince: null }));

  drop();
  wait(2_000);
  connect();
  wait(60_000);
  drop();
  wait(2_400);
  expect(results.filter(Boolean)).toEqual([]);

  wait(200);
  expect(results.at(-1)).not.toBeNull();
  connect();
  expect(results.at(-1)).toBeNull();
  expect(vi.getTimerCount()).toBe(0);
  unmount();
});

test('an outage is reported though the clock was set back meanwhile', () => {
  vi.useFakeTimers();
  const { results, unmount } = drawHook(useOutage);
  act(() => useDetail.setState({ status: 'error', downSince: Date.now() }));
  vi.setSystemTime(Date.now() - 3_600_000);
  expect(results.at(-1)).toBeNull();
  act(() => vi.advanceTimersByTime(2_600));
  expect(results.at(-1)).not.toBeNull();
  act(() => useDetail.setState({ status: 'connected', downSince: null }));
  unmount();
});

test('before the server has reported a machine, it counts as away only if the connection is lost', () => {
  vi.useFakeTimers();
  const { results, unmount } = drawHook(() => useIsMachineAway('m'));
  act(() => useDetail.setState({ status: 'error', downSince: Date.now() }));
  expect(results.at(-1)).toBeNull();
  act(() => vi.advanceTimersByTime(60_000));
  expect(results.at(-1)).toBe(true);
  act(() => storage.getState().applyMachines([machineRow('m')], true));
  expect(results.at(-1)).toBe(false);
  unmount();
});

test("while the connection is lost, only this device's own machine is known to be online", () => {
  vi.useFakeTimers();
  const machines = ['here', 'there'].map((id) => ({ ...machineRow(id), active: true, activeAt: Date.now() }));
  storage.getState().applyMachines(machines, true);
  storage.setState({ localMachineId: 'here' });
  const { now } = drawHook(() => [useMachinePresence('here'), useMachinePresence('there')]);
  expect(now()).toEqual(['online', 'online']);
  act(() => useDetail.setState({ status: 'error', downSince: Date.now() }));
  act(() => vi.advanceTimersByTime(2_600));
  expect(now()).toEqual(['online', 'unknown']);
  act(() => useDetail.setState({ status: 'connected', downSince: null }));
  expect(now()).toEqual(['online', 'online']);
});
