// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import { drawHook } from '@/utils/drawHook.fixture';
import { useProfileCapability } from './useProfileCapability';

test('a machine that could not tell is asked again when it is back, and one that does know personas is not', async () => {
  const machine = vi
    .spyOn(apiSocket, 'machineRPC')
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ success: true, data: { profile: 1 } });
  const comeBack = () =>
    act(async () => {
      announceMachineReturns(new Set(['m']), []);
      await new Promise((resolve) => setTimeout(resolve));
    });
  // A conversation and its details ask for the same.
  const [page, details] = [
    drawHook(() => useProfileCapability('m', true)),
    drawHook(() => useProfileCapability('m', true)),
  ];
  await act(async () => {});
  expect([page.now(), details.now(), machine.mock.calls.length]).toEqual(['no', 'no', 1]);
  await comeBack();
  await comeBack();
  expect([page.now(), details.now(), machine.mock.calls.length]).toEqual(['yes', 'yes', 2]);
});
