// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import { runPluginRpc } from '@/sync/hostPlugins/pluginRpc';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import { type OpenSlotItem, SlotItemTarget } from './SlotItemTarget';

const user = vi.hoisted(() => ({ slotsVisible: true }));
vi.mock('@/hooks/useUserSlots', () => ({ useUserSlotsVisible: () => user.slotsVisible }));
vi.mock('@/sync/hostPlugins/pluginRpc', () => ({ runPluginRpc: vi.fn() }));
vi.mock('@/modal/modalManager', () => ({ Modal: { alert: vi.fn() } }));
vi.mock('./UrlModal', () => ({ UrlModal: () => null }));

const itemOf = (id: string, target: SlotItem['entry']['target']): SlotItem => ({
  key: id,
  source: 'plugin',
  pluginId: 'notes',
  page: null,
  entry: { id, title: id, slot: 'composer-plus', target },
});
const CALL = itemOf('call', { kind: 'rpc', rpc: 'save' });
const WEBSITE = itemOf('website', { kind: 'url', url: 'https://norvo.example' });

let root: ReturnType<typeof createRoot>;
const onClose = vi.fn();
const draw = (open: OpenSlotItem | null, machineId: string | null = 'm') =>
  act(async () => root.render(<SlotItemTarget open={open} machineId={machineId} onClose={onClose} />));

beforeEach(() => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  vi.clearAllMocks();
  user.slotsVisible = true;
  root = createRoot(document.createElement('div'));
});
afterEach(() => act(() => root.unmount()));

test.each([
  [undefined, { content: '', source: 'slot' }],
  [{ sessionId: 's' }, { session_id: 's', content: '', source: 'slot' }],
  [
    { sessionId: 's', message: { id: 'r', text: 'Done.' } },
    { session_id: 's', message_id: 'r', content: 'Done.', source: 'slot' },
  ],
])('an item opened with %j calls its plugin once', async (context, params) => {
  const open = { item: CALL, context };
  await draw(open, null);
  expect(runPluginRpc).not.toHaveBeenCalled();
  await draw(open);
  await draw(open, 'other');
  expect(vi.mocked(runPluginRpc).mock.calls).toEqual([['m', 'notes', 'save', params]]);
  expect(onClose).toHaveBeenCalledOnce();
});

test('a call that fails late shows its error, and leaves the item open that was opened since', async () => {
  let fail = (_error: Error) => {};
  vi.mocked(runPluginRpc).mockReturnValueOnce(
    new Promise((_resolve, reject) => {
      fail = reject;
    }),
  );
  await draw({ item: CALL });
  await draw({ item: WEBSITE });
  await act(async () => fail(new Error('no')));
  expect(Modal.alert).toHaveBeenCalledWith('', 'no');
  expect(onClose).not.toHaveBeenCalled();
});

test('an item closes when plugins and the user may no longer add anything', async () => {
  await draw({ item: WEBSITE });
  user.slotsVisible = false;
  await draw({ item: WEBSITE });
  expect(onClose).toHaveBeenCalledOnce();
});
