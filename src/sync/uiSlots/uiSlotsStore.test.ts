/*
 * Loads the definitions through fetchUiSlots while the test itself answers each list request, so
 * that pushed changes or a change of account can fall between request and answer. What counts is
 * read back as the entries of one slot, both by id and by object identity.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { KvItem } from '../api/apiKv';
import { noteAccountChange } from '../server/captureAccount';
import { requestsByHand } from '../transcript/windowSync/requestsByHand.fixture';
import { encodeKvValue, manifestKey } from './slotFormat';
import { entriesForSlot } from './slotState';
import { fetchUiSlots, useUiSlotsStore } from './uiSlotsStore';

/**
 * The mock reads this variable only when kvList is called, so each test gets the queue that
 * beforeEach has just made.
 */
let lists = requestsByHand<[], { items: KvItem[] }>();
vi.mock('../api/apiKv', () => ({ kvList: () => lists.ask() }));

/**
 * The id joins slug and version, so "b2" tells that version 2 of "b" won.
 */
const manifest = (slug: string, version = 1) => {
  const target = { kind: 'url', url: 'https://norvo.example' };
  const entries = [{ id: `${slug}${version}`, title: slug, slot: 'nav-item', target }];
  return { key: manifestKey(slug), value: encodeKvValue({ schemaVersion: 1, slug, entries }), version };
};
const navEntries = () => entriesForSlot(useUiSlotsStore.getState().state, 'nav-item');
const shown = () => navEntries().map(({ entry }) => entry.id);

async function load(items: KvItem[], meanwhile = () => {}) {
  const loading = fetchUiSlots();
  meanwhile();
  lists.next().answer({ items });
  await loading;
}

beforeEach(() => {
  lists = requestsByHand();
  useUiSlotsStore.getState().reset();
});

test('changes that arrive while the definitions load are newer than those', async () => {
  const { apply } = useUiSlotsStore.getState();
  // The load replaces the whole state, then the pushed changes are applied again on top. "a" is
  // deleted at 2 after the loaded 1, "b" moves to 2, "c" keeps 5 because 4 is older, and "d"
  // survives though the answer lacks it.
  await load([manifest('a'), manifest('b'), manifest('c', 5)], () =>
    apply([
      { key: manifestKey('a'), value: null, version: 2 },
      manifest('b', 2),
      manifest('c', 4),
      manifest('d'),
    ]),
  );
  expect(shown()).toEqual(['b2', 'c5', 'd1']);
});

test('loading unchanged definitions again renders nothing', async () => {
  await load([manifest('a')]);
  const before = navEntries();
  await load([manifest('a')]);
  // keepAlike returns the current map when nothing differs, and the list is cached for that map,
  // so even the array is the same.
  expect(navEntries()).toBe(before);
  await load([manifest('a'), manifest('b')]);
  expect(shown()).toEqual(['a1', 'b1']);
  // The added "b" makes a new map and list, but the record of "a" is kept, and with it its entry
  // object.
  expect(navEntries()[0]?.entry).toBe(before[0]?.entry);
});

test('another account sees nothing of the definitions, and a late answer changes none of its own', async () => {
  await load([manifest('a')]);
  // The account changes before the answer comes, so fetchUiSlots returns without storing "late".
  await load([manifest('late')], noteAccountChange);
  expect(shown()).toEqual(['a1']);
  // The next load finds that the definitions belong to another account and resets before it asks,
  // so the slot is empty while the request is still open.
  await load([], () => expect(shown()).toEqual([]));
  expect(useUiSlotsStore.getState().loaded).toBe(true);
});
