// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { drawHook } from '@/utils/drawHook.fixture';
import { useAgents } from './useAgents';

vi.mock('expo-router', () => ({ useIsFocused: () => true }));

const ask = vi.spyOn(apiSocket, 'machineRPC');
const answer = (...ids: string[]) => ({ agents: ids.map((id) => ({ id, name: id })) });
const useDesk = () => useAgents({ machineId: 'desk' });
const shownBy = (agents: ReturnType<typeof useAgents>) => agents.list.data?.map(({ id }) => id);

beforeEach(() => void ask.mockReset());

test('the agents of one machine are never shown for another', async () => {
  let answerDesk = (_: unknown) => {};
  ask.mockReturnValueOnce(new Promise((resolve) => (answerDesk = resolve)));
  const hook = drawHook(useDesk);
  ask.mockRejectedValueOnce(new Error('Machine is offline'));
  await hook.draw(() => useAgents({ machineId: 'laptop' }));
  await act(async () => answerDesk(answer('reviewer')));
  expect(shownBy(hook.now())).toBeUndefined();
  expect(hook.now().list.error).not.toBeNull();
});

test('a refusal fails with its reason, and a deleted agent goes at once', async () => {
  ask.mockResolvedValueOnce(answer('a', 'b'));
  const hook = drawHook(useDesk);
  await act(() => vi.waitFor(() => expect(shownBy(hook.now())).toEqual(['a', 'b'])));

  const definition = { id: 'a', name: 'A', description: '', scope: 'global' } as const;
  ask.mockResolvedValueOnce({ success: false, error: 'There is one.' }).mockResolvedValueOnce({});
  await expect(hook.now().createAgent(definition)).rejects.toThrow('There is one.');
  await expect(hook.now().createAgent(definition)).rejects.toThrow('Failed to create agent');

  ask.mockResolvedValueOnce({ success: true }).mockReturnValue(new Promise(() => {}));
  await act(() => hook.now().deleteAgent('a'));
  expect(shownBy(hook.now())).toEqual(['b']);
});
