// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { machineRow } from '@/sync/personas/personas.fixture';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { useComputerArrival } from './useComputerArrival';

afterEach(() => vi.useRealTimers());

const online = (id: string) => ({ ...machineRow(id), active: true, activeAt: Date.now() });
const list = (...ids: string[]) => act(() => storage.getState().applyMachines(ids.map(online), true));

test('an approved computer is on its way until it is online, and late if that takes long', async () => {
  vi.useFakeTimers();
  storage.getState().applyReady();
  list('old');
  const { now } = drawHook(useComputerArrival);
  const approve = (approval: boolean) =>
    act(async () => void (await now().awaitAfter(Promise.resolve(approval))));

  await approve(false);
  expect(now().state).toBeNull();
  await approve(true);
  expect(now().state).toBe('awaited');
  act(() => vi.advanceTimersByTime(60_000));
  expect(now().state).toBe('late');
  list('old', 'new');
  expect(now().state).toBeNull();
});
