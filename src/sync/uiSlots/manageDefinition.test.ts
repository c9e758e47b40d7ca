/*
 * Runs runManage against a small in-memory store that, like the server, refuses a whole batch when
 * a version doesn't match. The app's view, slots, and the store both start from HELD; changes
 * given to storeOf reach only the store, which puts the app behind. The tests then compare the
 * outcome, the stored manifest and the recorded batches, which show how often and with which
 * versions a write was tried.
 */
import { expect, test } from 'vitest';
import type { KvMutation } from '../api/apiKv';
import { type ManageIntent, type ManageWriter, runManage } from './manageDefinition';
import { decodeKvValue, encodeKvValue } from './slotFormat';
import { applyKvChanges, type SlotChange } from './slotState';

const MANIFEST = 'uiplug/v1/mine/manifest';
const NOTES = 'uiplug/v1/mine/page/notes';

const opens = (page: string) => ({ target: { kind: 'page', page } });
/**
 * Fields replace whole top-level values. The expected manifests are built with it too, so
 * updatedAt has to come through a change untouched.
 */
const manifest = (fields: object = {}) => ({
  schemaVersion: 1,
  updatedAt: 'yesterday',
  rev: 4,
  entries: [
    { id: 'notes', ...opens('notes'), disabled: true },
    { id: 'moon', ...opens('moon') },
  ],
  pages: [{ id: 'notes' }, { id: 'moon' }],
  ...fields,
});
/**
 * The store's versions, 7 and 2, are separate from the rev inside the manifest, which is 4.
 */
const HELD: SlotChange[] = [
  { key: MANIFEST, version: 7, value: encodeKvValue(manifest()) },
  { key: NOTES, version: 2, value: encodeKvValue({ html: '' }) },
];

/** The account's store, with what another device has written to it since. */
function storeOf(changedSince: SlotChange[] = []) {
  // For a key that occurs twice the later entry wins, so changedSince overrides HELD.
  const stored = new Map([...HELD, ...changedSince].map((entry) => [entry.key, entry]));
  const batches: KvMutation[][] = [];
  const write: ManageWriter = async (mutations) => {
    // Recorded before the versions are compared, so refused attempts count as well.
    batches.push([...mutations]);
    const conflicts = mutations.flatMap(({ key, version }) => {
      const entry = stored.get(key);
      return entry && entry.version !== version ? [entry] : [];
    });
    // Returns before anything is stored, which makes a batch all or nothing.
    if (conflicts.length > 0) return { ok: false, conflicts };
    // A write raises the version by one: the manifest goes from 7 to 8.
    const written = mutations.map((mutation) => ({ ...mutation, version: mutation.version + 1 }));
    for (const entry of written) stored.set(entry.key, entry);
    return { ok: true, results: written };
  };
  return { write, batches, manifest: () => decodeKvValue(stored.get(MANIFEST)?.value) };
}

const intent = (action: ManageIntent['action'], entryId = 'notes') => ({ slug: 'mine', entryId, action });
const slots = applyKvChanges(new Map(), HELD);

// The last column is the number of mutations in the single batch. Deleting takes two, the manifest
// and the page of notes; the page of moon stays because its entry still opens it. Disabling an
// entry that is disabled already still raises rev to 5.
test.each([
  ['enable', manifest({ rev: 5, entries: [{ id: 'notes', ...opens('notes') }, manifest().entries[1]] }), 1],
  ['disable', manifest({ rev: 5 }), 1],
  ['delete', manifest({ rev: 5, entries: [manifest().entries[1]], pages: [{ id: 'moon' }] }), 2],
] as const)(
  'to %s an entry writes the manifest, and removes pages that nothing opens',
  async (action, expected, writes) => {
    const store = storeOf();
    const outcome = await runManage(slots, intent(action), store.write);
    expect(store.manifest()).toEqual(expected);
    expect(store.batches.map((batch) => batch.length)).toEqual([writes]);
    expect(outcome).toMatchObject({ status: 'done', rev: 5, retried: false });
    if (outcome.status !== 'done') return;
    // Applying the returned changes to the app's view must give what the store now holds, without
    // reading it again.
    const next = applyKvChanges(slots, outcome.changes).get('mine');
    expect(next?.manifest).toEqual(expected);
    expect(next?.pages.has('notes')).toBe(action !== 'delete');
  },
);

test('what another device changed meanwhile stays, and the change is made on top of it', async () => {
  const elsewhere = manifest({ rev: 9, title: 'Renamed' });
  const store = storeOf([
    { key: MANIFEST, version: 8, value: encodeKvValue(elsewhere) },
    { key: NOTES, version: 3, value: encodeKvValue({ html: 'new' }) },
  ]);
  expect(await runManage(slots, intent('delete'), store.write)).toMatchObject({
    status: 'done',
    rev: 10,
    retried: true,
  });
  expect(store.manifest()).toMatchObject({ title: 'Renamed', rev: 10, entries: [{ id: 'moon' }] });
  // The second batch carries the versions from the conflicts, 8 and 3, instead of the 7 and 2 that
  // the app knew. Its rev is the server's 9 plus one.
  expect(store.batches[1]?.map(({ version }) => version)).toEqual([8, 3]);
});

test.each([
  ['removed', null, 'the customisation was changed or removed on another device'],
  [
    'replaced by a newer format',
    manifest({ schemaVersion: 2 }),
    'the server copy uses a newer format; update the app',
  ],
])('a definition that another device has %s is left alone', async (_, value, reason) => {
  // A null value stays null, which stands for a removed key.
  const store = storeOf([{ key: MANIFEST, version: 8, value: value && encodeKvValue(value) }]);
  const requested = intent('enable');
  expect(await runManage(slots, requested, store.write)).toEqual({
    status: 'conflict',
    intent: requested,
    reason,
  });
  expect(store.batches).toHaveLength(1);
});

test('a manifest in a newer format is never overwritten with the older copy that the app has', async () => {
  const newer = { key: MANIFEST, version: 8, value: encodeKvValue(manifest({ schemaVersion: 2 })) };
  const store = storeOf([newer]);
  // Here the app has already received the newer manifest, so runManage refuses before its first
  // write. In the test above it learns of the format only from the conflict.
  const outcome = await runManage(applyKvChanges(slots, [newer]), intent('disable'), store.write);
  expect(outcome).toMatchObject({ status: 'conflict', reason: expect.stringContaining('newer format') });
  expect(store.batches).toEqual([]);
});

test('an entry can be deleted whose page another device has deleted already', async () => {
  const gone = { key: NOTES, version: 3, value: null };
  const store = storeOf([gone]);
  const outcome = await runManage(applyKvChanges(slots, [gone]), intent('delete'), store.write);
  expect(outcome.status).toBe('done');
  // This store would accept deleting a key again at its current version, so the keys of the batch
  // are what shows that the page was left out.
  expect(store.batches[0]?.map(({ key }) => key)).toEqual([MANIFEST]);
});

test('an entry that is gone, here or on the server, needs nothing', async () => {
  const { write, batches } = storeOf();
  // Plain objects inherit a property called constructor, so a lookup by property name would find
  // an entry where there is none.
  expect(await runManage(slots, intent('delete', 'constructor'), write)).toEqual({ status: 'noop' });
  expect(batches).toEqual([]);
  // The app still has the entry, so a first write is made and refused. The server's manifest has
  // no entries, and no second write follows.
  const changed = storeOf([{ key: MANIFEST, version: 8, value: encodeKvValue(manifest({ entries: [] })) }]);
  expect(await runManage(slots, intent('delete'), changed.write)).toEqual({ status: 'noop' });
});

test('after a second refusal the user decides', async () => {
  const value = encodeKvValue(manifest({ rev: 12 }));
  // Refuses each time. The reported serverRev, 12, is read from the manifest in the first refusal.
  const write: ManageWriter = async () => ({
    ok: false,
    conflicts: [{ key: MANIFEST, version: 20, value }],
  });
  expect(await runManage(slots, intent('enable'), write)).toMatchObject({
    status: 'conflict',
    reason: 'changed again while retrying',
    serverRev: 12,
  });
});
