/*
 * Checks how the entries of plugins and of the user end up in a slot. Plugins go through
 * HostPluginSchema, are filtered for one slot by pluginEntriesForSlot, and are then joined with
 * the user's entries by mergeSlotItems. The first test covers the filter, the second the order of
 * the joined list.
 */
import { expect, test } from 'vitest';
import { HostPluginSchema } from './hostPlugin';
import { mergeSlotItems, pluginEntriesForSlot } from './slotItems';

const CALL = { kind: 'rpc', rpc: 'run' };
const PAGE = { kind: 'page', page: 'index' };
const URL = { kind: 'url', url: 'https://norvo.example' };

const plugin = (id: string, entries: object[], fields: object = {}) =>
  HostPluginSchema.parse({ id, pages: [{ id: 'index' }], entries, ...fields });
const entry = (id: string, slot: string, target: object, order?: number) => ({
  id,
  title: id,
  slot,
  target,
  order,
});

test.each([
  ['chat-header-action', ['page', 'url']],
  ['nav-item', ['page', 'url']],
  ['composer-above', ['page', 'url']],
  ['message-toolbar', ['call', 'page', 'url']],
  ['composer-plus', ['call', 'page', 'url']],
  ['no-such-slot', []],
])('in %s a plugin can have %j', (slot, shown) => {
  // The first three rows show as far as the slot takes their kind. The rest must drop out without
  // taking valid rows along: an undeclared page, an unknown kind, another slot, a row without id
  // and title.
  const entries = [
    entry('call', slot, CALL),
    entry('page', slot, PAGE),
    entry('url', slot, URL),
    entry('other-page', slot, { ...PAGE, page: 'missing' }),
    entry('unknown-kind', slot, { kind: 'shell' }),
    entry('elsewhere', slot === 'nav-item' ? 'composer-plus' : 'nav-item', URL),
    { slot, target: URL },
  ];
  // The switched-off plugin has the same entries, so their ids would appear twice if it weren't
  // skipped.
  const found = pluginEntriesForSlot(
    [plugin('p', entries), plugin('off', entries, { enabled: false })],
    slot,
  );
  expect(found.map((added) => added.entry.id)).toEqual(shown);
  expect(found.find((added) => added.entry.id === 'page')?.page?.id).toBe(
    shown.length > 0 ? 'index' : undefined,
  );
});

// An entry without an order ranks level with 100: "one" (none), "two" (100) and "e" (none) tie and
// keep the sequence in which they were passed, between 5 and 200.
test('entries come by their order, then plugins before the user, each as declared', () => {
  const slot = 'composer-plus';
  const ofPlugins = pluginEntriesForSlot(
    [
      plugin('b', [entry('last', slot, CALL, 200), entry('one', slot, CALL)]),
      plugin('a', [entry('two', slot, CALL, 100)]),
    ],
    slot,
  );
  const ofUser = [5, undefined].map((order) => ({
    slug: 'mine',
    entry: { id: `e${order ?? ''}`, title: '', slot, order, target: { kind: 'url', url: '' } as const },
  }));
  expect(mergeSlotItems(ofUser, ofPlugins).map(({ key }) => key)).toEqual([
    'user:mine:e5',
    'plugin:b:one',
    'plugin:a:two',
    'user:mine:e',
    'plugin:b:last',
  ]);
});
