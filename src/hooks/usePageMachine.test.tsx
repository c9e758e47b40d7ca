// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { installEnginePort } from '@/sync/store/enginePort';
import { useMachineFilter } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import type { Machine } from '@/sync/store/types';
import { drawHook } from '@/utils/drawHook.fixture';
import { machineChosen, usePageMachine } from './usePageMachine';

const screen = vi.hoisted(() => ({ isActive: true }));
vi.mock('./useScreenActive', () => ({ useScreenActive: () => screen.isActive }));

const { applyMachines, applyLocalSettings, applyReady } = storage.getState();

const machine = (id: string, active: boolean): Machine => ({
  id,
  active,
  activeAt: Date.now(),
  createdAt: 1,
  seq: 1,
  updatedAt: 1,
  metadata: null,
  metadataVersion: 1,
  hostState: null,
  hostStateVersion: 0,
});

test('a page stays with its machine until the user chooses one or comes back', () => {
  installEnginePort({ ensureLocalMachineId: () => {} });
  applyReady();
  const show = (isOnline: boolean) => act(() => applyMachines([machine('a', isOnline), machine('b', true)]));
  applyLocalSettings({ selectedMachineIdFilter: 'a' });
  show(true);
  const suggested = drawHook(() => useMachineFilter().machineId);
  const page = drawHook(() => usePageMachine(undefined));
  show(false);
  expect([suggested.now(), page.now()]).toEqual(['b', 'a']);
  screen.isActive = false;
  show(false);
  page.draw(() => usePageMachine(undefined));
  screen.isActive = true;
  page.draw(() => usePageMachine(undefined));
  expect(page.now()).toBe('b');
  show(true);
  expect(page.now()).toBe('b');
  act(() => machineChosen.emit());
  expect(page.now()).toBe('a');
  page.unmount();
  suggested.unmount();
});
