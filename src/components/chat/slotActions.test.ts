import { expect, test, vi } from 'vitest';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import { buildHostPluginTurnActions, buildSlotTurnActions, buildUserTurnActions } from './slotActions';

const REPLY = { id: 'm1', text: 'Done.' };
const ABOUT_REPLY = { content: 'Done.', session_id: 's1', message_id: 'm1' };

test("only a plugin's slot entry calls the machine; the user's own is opened with the reply", async () => {
  const target = { kind: 'rpc', rpc: 'save' } as const;
  const entry = { id: 'e', title: 'Save', slot: 'message-toolbar', target };
  const items: SlotItem[] = [
    { key: 'plugin:notes:e', source: 'plugin', pluginId: 'notes', entry, page: null },
    { key: 'user:mine:e', source: 'user', slug: 'mine', entry },
  ];
  const [open, runRpc] = [vi.fn(), vi.fn()];
  for (const { run } of buildSlotTurnActions(items, REPLY, 's1', open, runRpc)) await run();
  expect(runRpc.mock.calls).toEqual([['notes', 'save', { ...ABOUT_REPLY, source: 'slot' }]]);
  expect(open.mock.calls).toEqual([[items[1], { message: REPLY, sessionId: 's1' }]]);
});

test.each([
  ['/work', { project_dir: '/work', scope: 'private' }],
  [undefined, { scope: 'auto' }],
])("a plugin's message action in the folder %s", async (workdir, place) => {
  const runRpc = vi.fn().mockRejectedValue(new Error('refused'));
  const declared = [{ pluginId: 'notes', id: 'keep', rpc: 'save', title: 'Keep' }];
  const [action] = buildHostPluginTurnActions(declared, REPLY, { sessionId: 's1', workdir }, runRpc);
  await expect(action?.run()).rejects.toThrow('refused');
  expect(runRpc).toHaveBeenCalledWith('notes', 'save', { ...ABOUT_REPLY, ...place, source: 'chat' });
});

test("the user's own entries open by their slot, together with the reply", async () => {
  const entries = [{ slug: 'mine', entry: { id: 'e', title: 'Save', icon: 'flag-outline' } }];
  const open = vi.fn();
  const [action] = buildUserTurnActions(entries, REPLY, 's1', open);
  expect([action?.id, action?.icon]).toEqual(['user:mine:e', 'flag-outline']);
  await action?.run();
  const context = { message: REPLY, sessionId: 's1' };
  expect(open).toHaveBeenCalledWith({ slug: 'mine', entryId: 'e', context });
});
