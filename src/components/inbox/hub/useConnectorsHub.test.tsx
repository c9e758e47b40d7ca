// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { drawHook } from '@/utils/drawHook.fixture';
import { useConnectorsHub } from './useConnectorsHub';

vi.mock('expo-router', () => ({ useIsFocused: () => true, router: {} }));
vi.mock('@/sync/hostPlugins/pluginCatalogue', () => ({ fetchPluginCatalog: async () => [] }));
const machine = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('the hub polls often until a source receives, and then only now and then', async () => {
  let state = 'reconnecting';
  machine.mockImplementation(async (_machineId, method) => ({
    success: true,
    data: method === 'inbox-source-status' ? [{ source: 'mail', state }] : [],
  }));
  const hub = drawHook(() => useConnectorsHub('m'));
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  const reads = () => machine.mock.calls.filter(([, method]) => method === 'inbox-source-status').length;
  await act(() => vi.dynamicImportSettled());
  await pass(0);
  expect([hub.now().data.sourceStatuses[0]?.state, reads()]).toEqual(['reconnecting', 1]);
  state = 'receiving';
  await pass(8_000);
  expect([hub.now().data.sourceStatuses[0]?.state, reads()]).toEqual(['receiving', 2]);
  await pass(50_000);
  expect(reads()).toBe(2);
  await pass(10_000);
  expect(reads()).toBe(3);
});
