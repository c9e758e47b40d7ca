import { afterEach, expect, it, vi } from 'vitest';
import { ContextMenu } from '@/components/ui/menu/contextMenu';
import { Modal } from '@/modal';
import { useReactionStore } from '@/sync/transcript/reactions/reactionStore';
import { openMobileMessageMenu } from './openMobileMessageMenu';
import { reactionPickerEntries, reactMenuEntries } from './reactionMenu';

vi.mock('@/modal', () => ({ Modal: { alert: vi.fn() } }));
afterEach(() => vi.restoreAllMocks());

it('shows an alert for two actions, and the menu for more', () => {
  const open = vi.spyOn(ContextMenu, 'open');
  const onSelect = vi.fn();
  const point = { x: 1, y: 2 };
  const two = [
    { key: 'a', label: 'A', onSelect },
    { type: 'separator', key: 'line' } as const,
    { key: 'b', label: 'B', disabled: true, onSelect },
  ];
  openMobileMessageMenu(two, point);
  const buttons = vi.mocked(Modal.alert).mock.calls[0]?.[2] ?? [];
  expect(buttons.map(({ text }) => text)).toEqual(['A', 'B', 'Cancel']);
  for (const { onPress } of buttons) onPress?.();
  expect(onSelect).toHaveBeenCalledOnce();

  const entries = [...two, { key: 'c', label: 'C', onSelect }];
  openMobileMessageMenu(entries, point);
  expect(open).toHaveBeenCalledExactlyOnceWith({ point, entries });
});

it("takes back the user's own reaction, and gives any other", () => {
  const reaction = { seq: 1, messageId: 'm', emoji: '👍', actor: 'user', action: 'add' };
  useReactionStore.getState().apply('s', [reaction]);
  const react = vi.fn();
  for (const entry of reactionPickerEntries('s', 'm', react)) entry.onSelect();
  expect(react.mock.calls.filter((call) => call[3])).toEqual([['s', 'm', '👍', true]]);
  expect(react).toHaveBeenCalledTimes(12);
});

it('offers no reactions that the machine would not accept', () => {
  expect(reactMenuEntries('unknown session', 'm')).toEqual([]);
  expect(reactMenuEntries('s', undefined, true)).toEqual([]);
});
