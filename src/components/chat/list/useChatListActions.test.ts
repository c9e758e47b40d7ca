// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { HostPluginMessageAction } from '@/sync/hostPlugins/declared';
import { runPluginRpc } from '@/sync/hostPlugins/pluginRpc';
import { XENA } from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { drawHook } from '@/utils/drawHook.fixture';
import { useChatListActions } from './useChatListActions';

let declared: HostPluginMessageAction[] = [];
vi.mock('@/hooks/useHostPluginDeclarations', () => ({ useHostPluginMessageActions: () => declared }));
vi.mock('@/hooks/useSlotItems', () => {
  const none: [] = [];
  return { useSlotItems: () => none };
});
vi.mock('./forkFromReply', () => ({ createReplyFork: vi.fn() }));
vi.mock('./resendMessage', () => ({ createResend: () => vi.fn() }));
vi.mock('@/sync/hostPlugins/pluginRpc', () => ({ runPluginRpc: vi.fn(async () => {}) }));

test("a row's action calls the plugin as it is now, on the machine that the conversation has moved to", async () => {
  const reply: AgentTextMessage = { kind: 'agent-text', id: 'm', createdAt: 0, text: 'Done.' };
  const keep = (rpc: string) => [{ pluginId: 'notes', id: 'keep', title: 'Keep', rpc }];
  declared = keep('save');
  const hook = drawHook(() => useChatListActions('s', 'desk', undefined), { memoised: true });
  const [action] = hook.now().actions.pluginActions(reply) ?? [];
  declared = keep('save-v2');
  hook.draw(() => useChatListActions('s', 'laptop', undefined));
  await action?.run();
  expect(vi.mocked(runPluginRpc).mock.calls).toEqual([
    ['laptop', 'notes', 'save-v2', expect.objectContaining({ content: 'Done.' })],
  ]);
});

test('nothing is sent again in a conversation that goes on in another one, where nobody can reply', () => {
  useWobbaStore.setState({ wobbas: [XENA] });
  const resendIn = (id: string) =>
    drawHook(() => useChatListActions(id, 'desk', undefined)).now().actions.resend;
  expect([resendIn('xena-main') !== null, resendIn('xena-old')]).toEqual([true, null]);
});
