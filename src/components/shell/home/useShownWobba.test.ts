// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { bindWobbaMachine, useWobbaStore } from '@/sync/personas/wobbaStore';
import { drawHook } from '@/utils/drawHook.fixture';
import { useShownWobba } from './useShownWobba';

// The hook records a persona only on a focused page, so focus is fixed to true here.
vi.mock('expo-router', () => ({ useIsFocused: () => true }));
vi.mock('@/components/wobba/useFreshWobbas', () => ({ useFreshWobbas: () => {} }));
vi.mock('@/hooks/useScreenActive', () => ({ useScreenActive: () => true }));

test('the home stays the one on screen when another machine has a persona of the same id', () => {
  bindWobbaMachine('desk');
  drawHook(() => {
    const machineId = useWobbaStore((state) => state.machineId);
    useShownWobba({ machineId, wobbaId: 'default', isRoot: true, supported: true });
  });
  // Binding another machine empties the store, while `wobbaId` is 'default' before and after. Only
  // the changed `machineId` makes the effects run again and fill in both ids.
  act(() => bindWobbaMachine('laptop'));
  expect(useWobbaStore.getState()).toMatchObject({ currentWobbaId: 'default', rootWobbaId: 'default' });
});
