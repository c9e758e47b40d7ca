// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { POLL_RETRY_MS } from '@/sync/machines/machinePoll';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import { drawHook } from '@/utils/drawHook.fixture';
import { firstScreenStands } from '@/utils/firstScreen';
import { useProfileCapability } from './useProfileCapability';

beforeAll(firstScreenStands);
/**
 * The hook imports the memory client dynamically, so the test waits for that import, inside act so
 * that the state it leads to is rendered.
 */
const answered = () => act(() => vi.dynamicImportSettled());

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a machine that did not answer is asked again when it is back, and one that knows personas is not', async () => {
  const machine = vi
    .spyOn(apiSocket, 'machineRPC')
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ success: true, data: { profile: 1 } });
  const comeBack = () =>
    act(async () => {
      announceMachineReturns(new Set(['m']), []);
      // A timer callback runs after the pending promise callbacks, which gives the new request
      // time to settle within act.
      await new Promise((resolve) => setTimeout(resolve));
    });
  // A conversation and its details ask for the same.
  const [page, details] = [
    drawHook(() => useProfileCapability('m', true)),
    drawHook(() => useProfileCapability('m', true)),
  ];
  await answered();
  // Two hooks, but one call: they share the run for this machine.
  expect([page.now(), details.now(), machine.mock.calls.length]).toEqual(['no', 'no', 1]);
  await comeBack();
  // The first return brings the 'yes'. The second finds it in the store and sends nothing, so the
  // count stays at 2.
  await comeBack();
  expect([page.now(), details.now(), machine.mock.calls.length]).toEqual(['yes', 'yes', 2]);
});

test('one failed call does not hide the memory of a machine that was there all the time', async () => {
  vi.useFakeTimers();
  vi.spyOn(apiSocket, 'machineRPC')
    .mockRejectedValueOnce(new Error('busy'))
    .mockResolvedValue({ success: true, data: { profile: 1 } });
  // The store outlives a test, and 'm' is already 'yes' in it, so this test needs an id of its
  // own.
  const page = drawHook(() => useProfileCapability('busy', true));
  await answered();
  expect(page.now()).toBe('no');
  await act(() => vi.advanceTimersByTimeAsync(POLL_RETRY_MS));
  expect(page.now()).toBe('yes');
});
