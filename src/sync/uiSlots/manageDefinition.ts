/**
 * Switches an entry of the user's own on or off, or deletes it. Other devices may change the same definition: a write
 * that the server refuses is repeated once, on the server's current definition.
 */
import { isJsonObject } from '@/utils/json';
import type { KvMutation } from '../api/apiKv';
import {
  decodeKvValue,
  encodeKvValue,
  manifestKey,
  pageKey,
  parseKey,
  UI_SLOT_SCHEMA_VERSION,
  type UserSlotManifest,
} from './slotFormat';
import { objectsIn, type SlotChange, type UserSlotRecord, type UserSlots } from './slotState';

export type ManageIntent = { slug: string; entryId: string; action: 'enable' | 'disable' | 'delete' };

type WrittenKey = { key: string; version: number };

/** Writes all of the mutations or none. */
export type ManageWriter = (
  mutations: readonly KvMutation[],
) => Promise<
  | { ok: true; results: readonly WrittenKey[] }
  | { ok: false; conflicts: readonly (WrittenKey & { value: string | null })[] }
>;

export type ManageOutcome =
  /** The changes are what the server has now. */
  | { status: 'done'; rev: number; retried: boolean; changes: SlotChange[] }
  /** The entry is gone already. */
  | { status: 'noop' }
  /** Nothing was written. */
  | { status: 'conflict'; intent: ManageIntent; reason: string; serverRev?: number };

type Plan = { mutations: KvMutation[]; nextRev: number };

const NEW_KEY_VERSION = -1;

const CHANGED_OR_REMOVED = 'the customisation was changed or removed on another device';
const NEWER_FORMAT = 'the server copy uses a newer format; update the app';
const CHANGED_AGAIN = 'changed again while retrying';

export async function runManage(
  slots: UserSlots,
  intent: ManageIntent,
  write: ManageWriter,
): Promise<ManageOutcome> {
  const conflict = (reason: string, serverRev?: number): ManageOutcome => ({
    status: 'conflict',
    intent,
    reason,
    ...(serverRev !== undefined && { serverRev }),
  });
  const record = slots.get(intent.slug);
  // The stored manifest is older than the version that is known: the server would take it for a change of the newer
  // one.
  if (record?.needsUpdate) return conflict(NEWER_FORMAT);
  const plan = planManage(slots, intent);
  if (!record || !plan) return { status: 'noop' };
  const first = await write(plan.mutations);
  if (first.ok) return done(plan, first.results, false);

  const stored = first.conflicts.find(({ key }) => key === manifestKey(intent.slug));
  if (!stored || stored.value === null) return conflict(CHANGED_OR_REMOVED);
  const manifest = decodeKvValue(stored.value);
  if (!isJsonObject(manifest) || manifest.schemaVersion !== UI_SLOT_SCHEMA_VERSION) {
    return conflict(NEWER_FORMAT);
  }
  const versions = currentVersions(record);
  for (const { key, version } of first.conflicts) versions.set(key, version);
  const retry = planChange(manifest, versions, intent);
  if (!retry) return { status: 'noop' };
  const second = await write(retry.mutations);
  return second.ok ? done(retry, second.results, true) : conflict(CHANGED_AGAIN, revOf(manifest));
}

/** Null when there is no such entry. */
export function planManage(slots: UserSlots, intent: ManageIntent): Plan | null {
  const record = slots.get(intent.slug);
  return record?.manifest ? planChange(record.manifest, currentVersions(record), intent) : null;
}

/** Without those of deleted pages: the server would refuse to delete them again, and with them the whole change. */
function currentVersions({ pages, versions }: UserSlotRecord): Map<string, number> {
  const current = [...versions].filter(([name]) => {
    const key = parseKey(name);
    return key?.kind !== 'page' || pages.has(key.pageId);
  });
  return new Map(current);
}

function planChange(
  current: UserSlotManifest,
  versions: ReadonlyMap<string, number>,
  intent: ManageIntent,
): Plan | null {
  const changed = applyIntentToManifest(current, intent);
  if (!changed) return null;
  const { manifest, orphanPageIds } = changed;
  const key = manifestKey(intent.slug);
  const pageKeys = orphanPageIds.map((id) => pageKey(intent.slug, id));
  return {
    mutations: [
      { key, value: encodeKvValue(manifest), version: versions.get(key) ?? NEW_KEY_VERSION },
      ...pageKeys.flatMap((page) => {
        const version = versions.get(page);
        return version === undefined ? [] : [{ key: page, value: null, version }];
      }),
    ],
    nextRev: revOf(manifest),
  };
}

/** Null when there is no such entry. Pages that no entry opens any more go with a deleted one. */
export function applyIntentToManifest(
  current: UserSlotManifest,
  { entryId, action }: Pick<ManageIntent, 'entryId' | 'action'>,
): { manifest: UserSlotManifest; orphanPageIds: string[] } | null {
  const entries = objectsIn(current.entries);
  if (!entries.some(({ id }) => id === entryId)) return null;
  const rev = revOf(current) + 1;
  if (action !== 'delete') {
    const changed = entries.map((entry) => {
      if (entry.id !== entryId) return entry;
      const { disabled: _disabled, ...enabled } = entry;
      return action === 'disable' ? { ...enabled, disabled: true } : enabled;
    });
    return { manifest: { ...current, entries: changed, rev }, orphanPageIds: [] };
  }
  const left = entries.filter(({ id }) => id !== entryId);
  const opened = new Set(left.map(({ target }) => (isJsonObject(target) ? target.page : undefined)));
  const pages = objectsIn(current.pages);
  const orphans = pages.flatMap(({ id }) => (typeof id === 'string' && !opened.has(id) ? [id] : []));
  return {
    manifest: { ...current, entries: left, pages: pages.filter(({ id }) => opened.has(id)), rev },
    orphanPageIds: [...new Set(orphans)],
  };
}

function revOf({ rev }: UserSlotManifest): number {
  return typeof rev === 'number' ? rev : 0;
}

function done({ mutations, nextRev }: Plan, results: readonly WrittenKey[], retried: boolean): ManageOutcome {
  const versions = new Map(results.map(({ key, version }) => [key, version]));
  const changes = mutations.map(({ key, value }) => ({ key, value, version: versions.get(key) ?? 0 }));
  return { status: 'done', rev: nextRev, retried, changes };
}
