import { expect, test, vi } from 'vitest';
import type { SlotItem } from '@/sync/hostPlugins/slotItems';
import { buildSlotPlusItems, buildUserPlusItems } from './slotPlusItems';

test('an entry may name a glyph that does not exist', () => {
  const target = { kind: 'rpc', rpc: 'save' } as const;
  const entry = { id: 'e', title: 'Save', slot: 'composer-plus', icon: 'no-such-glyph', target };
  const item: SlotItem = { key: 'plugin:notes:e', source: 'plugin', pluginId: 'notes', entry, page: null };
  const open = vi.fn();
  const [slot] = buildSlotPlusItems([item], open);
  expect(slot).toMatchObject({
    id: 'slot:plugin:notes:e',
    label: 'Save',
    icon: { glyph: 'no-such-glyph', otherwise: 'apps-outline' },
  });
  slot?.onPress();
  expect(open).toHaveBeenCalledWith(item);
});

test("the user's own entries open by their slot", () => {
  const open = vi.fn();
  const entry = { id: 'e', title: 'Save', icon: 'flag-outline' };
  const [item] = buildUserPlusItems([{ slug: 'mine', entry }], open);
  expect([item?.id, item?.icon]).toEqual(['user:mine:e', 'flag-outline']);
  item?.onPress();
  expect(open).toHaveBeenCalledWith({ slug: 'mine', entryId: 'e' });
});
