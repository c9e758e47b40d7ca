// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { configureMobileCacheScope, resetMobileCacheScope } from '../cache/cacheScope';
import { loadWobbaHomeSnapshot, saveHomeMachineId } from '../cache/wobbaHomeSnapshot';
import { storage } from '../store/storage';
import { wobbaHomeModeFromState } from './homeMode';
import { machineRow, ROOT } from './personas.fixture';
import { usePendingHomeView, useWobbaHomeMode } from './useHomeMode';
import { openWobba } from './wobbaRefresh';
import { wobbaMachineIdFromState } from './wobbaStore';

const fetchDaemonHello = vi.hoisted(() => vi.fn());
vi.mock('../socket/daemonHello', () => ({ fetchDaemonHello }));
vi.mock('../apiSocket', () => ({ apiSocket: { machineRPC: async () => ({ success: true, wobba: ROOT }) } }));

beforeEach(() => {
  resetMobileCacheScope();
  configureMobileCacheScope('https://server.example', 'ann');
});

test('the home follows the machine, and a remembered persona stands in while it is away', async () => {
  const { applyReady, applyMachines, applyDaemonInfo } = storage.getState();
  const { results, unmount } = drawHook(() => ({ mode: useWobbaHomeMode(), view: usePendingHomeView() }));
  const homeAfter = async (change: () => unknown) => {
    await act(async () => void (await change()));
    const { mode, view } = results.at(-1) ?? {};
    expect(wobbaHomeModeFromState(storage.getState())).toBe(mode);
    return mode === 'pending' ? view : mode;
  };
  const online = (active: boolean) => () => applyMachines([machineRow('m', active)], true);
  const hello = (capabilities: string[]) => () => applyDaemonInfo('m', { version: '1', capabilities });

  expect(await homeAfter(() => {})).toBe('connecting');
  // The home of the last machine shows until the server reports that the machine is gone.
  saveHomeMachineId('sold');
  await openWobba('sold');
  expect(await homeAfter(() => applyMachines([], true))).toBe('wobba');
  expect(await homeAfter(applyReady)).toBe('legacy');
  expect(await homeAfter(online(false))).toBe('offline');
  expect(fetchDaemonHello).not.toHaveBeenCalled();
  expect(await homeAfter(online(true))).toBe('connecting');
  expect(fetchDaemonHello).toHaveBeenCalledExactlyOnceWith('m');
  expect(await homeAfter(hello(['wobba.v1']))).toBe('wobba');
  expect(await homeAfter(online(false))).toBe('offline');

  expect(await homeAfter(() => openWobba('m'))).toBe('wobba');
  expect(await homeAfter(online(true))).toBe('wobba');
  expect(await homeAfter(hello([]))).toBe('legacy');
  expect(loadWobbaHomeSnapshot('m')).toBeNull();
  expect(await homeAfter(online(false))).toBe('offline');
  unmount();
});

test('until the machines are known, a window shows the home of its own machine and not of the one that another window used last', () => {
  const state = storage.getInitialState();
  saveHomeMachineId('laptop');
  const homeOf = (selectedMachineIdFilter: string | null) =>
    wobbaMachineIdFromState({ ...state, localSettings: { ...state.localSettings, selectedMachineIdFilter } });
  expect(['desk', null].map(homeOf)).toEqual(['desk', 'laptop']);
});
