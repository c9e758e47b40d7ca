// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { machineRow, ROOT, resetStores } from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { classifyLoadError } from '@/utils/loadError';
import { useConversationTasks, useTasksFailure } from './useConversationTasks';

vi.mock('expo-router', () => ({
  router: {},
  useIsFocused: () => true,
  usePathname: () => '/',
  useGlobalSearchParams: () => ({}),
}));

const draw = () =>
  drawHook(() => {
    const { data, loading, wobba } = useConversationTasks('a');
    const failure = useTasksFailure('a', 'm', wobba?.id);
    return { data, loading, failure: failure && classifyLoadError(failure.error) };
  });

beforeEach(() => {
  resetStores();
  storage.getState().applySessions([sessionRow()]);
});

test("a conversation's plan counts as empty only after its transcript has loaded", () => {
  const { now } = draw();
  expect(now()).toEqual({ data: null, loading: true, failure: null });
  const { setSessionMessagesStatus, applyMachines } = storage.getState();
  act(() => setSessionMessagesStatus('a', { relayError: 'load_failed' }));
  expect(now().failure).toBe('failed');
  act(() => applyMachines([machineRow('m', false)], true));
  expect(now().failure).toBe('offline');
  act(() => setSessionMessagesStatus('a', { relayError: null, isLoaded: true }));
  expect(now()).toMatchObject({ data: { items: [] }, loading: false, failure: null });
});

test('the tasks of a persona are unknown if its computer has been offline since the start', () => {
  useWobbaStore.setState({ wobbas: [{ ...ROOT, mainThreadId: 'a' }] });
  const { applyMachines } = storage.getState();
  const { now } = draw();
  expect(now().failure).toBeNull();
  act(() => applyMachines([machineRow('m', false)], true));
  expect(now()).toMatchObject({ data: null, failure: 'offline' });
});
