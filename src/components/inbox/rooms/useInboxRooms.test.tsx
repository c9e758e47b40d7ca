// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { ROOT, resetStores } from '@/sync/personas/personas.fixture';
import { bindWobbaMachine, useWobbaStore } from '@/sync/personas/wobbaStore';
import { drawHook } from '@/utils/drawHook.fixture';
import { createPersonaCatchUp } from './personaCatchUp';
import { useInboxRooms } from './useInboxRooms';

vi.mock('expo-router', () => ({ useIsFocused: () => true }));

const settled = () => act(() => new Promise<void>((resolve) => setImmediate(resolve)));
const mount = (sessionId: string) => ({ source: `source of ${sessionId}`, sessionId });

beforeEach(() => {
  vi.restoreAllMocks();
  resetStores();
});

test('what a machine answers late is never shown as the rooms of the next one', async () => {
  let answerA = (_: unknown) => {};
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(async (machineId, method) => {
    if (method !== 'inbox-source-sessions') return { success: true, data: [] };
    if (machineId === 'b') return { success: true, data: [mount('of b')] };
    return new Promise((resolve) => {
      answerA = resolve;
    });
  });
  const hook = drawHook(() => useInboxRooms('a', () => {}));
  await settled();
  hook.draw(() => useInboxRooms('b', () => {}));
  await settled();
  answerA({ success: true, data: [mount('of a')] });
  await settled();
  expect(hook.now().load.data?.mounts).toEqual([mount('of b')]);
});

test('a mount on an unknown persona reloads the personas once', async () => {
  const machine = vi.spyOn(apiSocket, 'machineRPC').mockRejectedValue(new Error('away'));
  bindWobbaMachine('m');
  useWobbaStore.getState().setWobbas([ROOT]);
  const catchUp = createPersonaCatchUp();
  catchUp('m', ['root-main', '']);
  expect(machine).not.toHaveBeenCalled();
  catchUp('m', ['root-main', 'new']);
  await settled();
  catchUp('m', ['root-main', 'new']);
  expect(machine).toHaveBeenCalledOnce();
});
