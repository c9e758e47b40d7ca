/** The account's key-value store. A writer must name the version that it replaces. */
import { z } from 'zod';
import type { RecordStore } from '../../contract';
import { accountData } from '../accounts';
import { checked, json, Refusal, type Route } from '../http';
import type { Services } from '../services';

/** A deleted key keeps its version, so that a value written later doesn't look older than the deletion. */
type Entry = { value: string | null; version: number };

/**
 * Limits both the keys of one bulk read and the mutations of one write. A longer list is refused
 * whole, not cut.
 */
const KEYS_MAX = 100;
const BulkSchema = z.object({ keys: z.array(z.string()).max(KEYS_MAX) });
const WriteSchema = z.object({
  mutations: z
    .array(z.object({ key: z.string().min(1), value: z.string().nullable(), version: z.int() }))
    .max(KEYS_MAX),
});

export function keyValueRoutes({ store, pushes }: Services): Route[] {
  return [
    {
      method: 'GET',
      path: '/v1/kv',
      // Without a limit, the answer holds every living item under the prefix. With `limit=2` it
      // holds the first two, in the order in which the store lists them.
      signedIn: ({ query }, userId) => {
        const items = livingItems(store, userId, query.get('prefix') ?? '');
        const limit = query.get('limit');
        return json({ items: limit === null ? items : items.slice(0, Number(limit)) });
      },
    },
    {
      method: 'GET',
      path: '/v1/kv/{key}',
      signedIn: ({ param }, userId) => {
        const item = itemOf(param('key'), store.get<Entry>(entryKey(userId, param('key'))));
        if (!item) throw new Refusal(404, { error: 'Key not found' });
        return json(item);
      },
    },
    {
      method: 'POST',
      path: '/v1/kv/bulk',
      signedIn: ({ body }, userId) => {
        const { keys } = checked(BulkSchema, body);
        // Keys without a living value are left out, so the answer can be shorter than the request.
        // Clients must match by key, not by position.
        return json({
          values: keys.flatMap((key) => itemOf(key, store.get<Entry>(entryKey(userId, key))) ?? []),
        });
      },
    },
    {
      method: 'POST',
      path: '/v1/kv',
      signedIn: ({ body }, userId) => {
        const { mutations } = checked(WriteSchema, body);
        // Every mutation is checked before the first is written, so one stale version rejects the
        // whole batch. Nothing is awaited between the check and the write, so no other request can
        // slip in between.
        const errors = mutations.flatMap(({ key, version }) => {
          const entry = store.get<Entry>(entryKey(userId, key));
          // Clients see a deleted key as version -1, like one that never existed. To write either,
          // they send -1.
          const current = entry?.value == null ? -1 : entry.version;
          return version === current
            ? []
            : [{ key, error: 'version-mismatch', version: current, value: entry?.value ?? null }];
        });
        if (errors.length > 0) return json({ success: false, errors }, 409);

        const changes = writeKeyValues({ store, pushes }, userId, mutations);
        return json({ success: true, results: changes.map(({ key, version }) => ({ key, version })) });
      },
    },
  ];
}

/** Writes whatever the current versions are, and notifies the account's clients. */
export function writeKeyValues(
  { store, pushes }: Pick<Services, 'store' | 'pushes'>,
  userId: string,
  values: readonly { key: string; value: string | null }[],
) {
  const changes = values.map(({ key, value }) => {
    // The first write gives -1 + 1 = 0. Deleting a key at version 4 stores null at version 5, and
    // the next value gets 6.
    const version = (store.get<Entry>(entryKey(userId, key))?.version ?? -1) + 1;
    store.set(entryKey(userId, key), { value, version });
    return { key, value, version };
  });
  if (changes.length > 0) pushes.update(userId, { t: 'kv-batch-update', changes });
  return changes;
}

const entryKey = (userId: string, key: string) => `${accountData(userId)}kv/${key}`;

function livingItems(store: RecordStore, userId: string, prefix: string) {
  // Measured with no key, so that only the account's part is cut off. A search for 'a' still
  // returns 'abc', not 'bc'.
  const start = entryKey(userId, '').length;
  return store
    .entries<Entry>(entryKey(userId, prefix))
    .flatMap(([key, entry]) => itemOf(key.slice(start), entry) ?? []);
}

/**
 * Only null counts as deleted. An empty string is a value like any other.
 */
function itemOf(key: string, entry: Entry | undefined) {
  return entry && entry.value !== null ? { key, value: entry.value, version: entry.version } : null;
}
