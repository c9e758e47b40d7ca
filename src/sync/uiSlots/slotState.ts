/** Folds changes of the stored definitions into the ones held, whatever their order of arrival. */
import { isJsonObject } from '@/utils/json';
import { decodeKvValue, parseKey, UI_SLOT_SCHEMA_VERSION } from './slotFormat';

/** Without a value the key was deleted. */
export type SlotChange = { key: string; value: string | null; version: number };

export type UserSlotRecord = {
  /** As its author wrote it: no field has been checked. */
  manifest: Readonly<Record<string, unknown>> | null;
  pages: ReadonlyMap<string, { html: string }>;
  /** The last version seen of each key. */
  versions: ReadonlyMap<string, number>;
  /** The server holds a manifest of a newer form than this app reads. */
  needsUpdate: boolean;
};

export type UserSlots = ReadonlyMap<string, UserSlotRecord>;

const NO_RECORD: UserSlotRecord = {
  manifest: null,
  pages: new Map(),
  versions: new Map(),
  needsUpdate: false,
};

export function applyKvChanges(slots: UserSlots, changes: readonly SlotChange[]): UserSlots {
  const next = new Map(slots);
  for (const change of changes) {
    const key = parseKey(change.key);
    if (!key) continue;
    const held = next.get(key.slug) ?? NO_RECORD;
    if ((held.versions.get(change.key) ?? -1) > change.version) continue;
    const versions = new Map(held.versions).set(change.key, change.version);
    const changed = key.kind === 'manifest' ? readManifest(held, change) : readPage(held, key.pageId, change);
    next.set(key.slug, { ...held, ...changed, versions });
  }
  return next;
}

/** A manifest that can't be read changes nothing. */
function readManifest({ needsUpdate }: UserSlotRecord, { value }: SlotChange): Partial<UserSlotRecord> {
  if (value === null) return { manifest: null, needsUpdate: false };
  const manifest = decodeKvValue(value);
  if (!isJsonObject(manifest)) return {};
  const { schemaVersion } = manifest;
  if (schemaVersion === UI_SLOT_SCHEMA_VERSION) return { manifest, needsUpdate: false };
  const isNewer = typeof schemaVersion === 'number' && schemaVersion > UI_SLOT_SCHEMA_VERSION;
  return { needsUpdate: needsUpdate || isNewer };
}

function readPage(held: UserSlotRecord, pageId: string, { value }: SlotChange): Partial<UserSlotRecord> {
  const pages = new Map(held.pages);
  const page = decodeKvValue(value);
  if (value === null) pages.delete(pageId);
  else if (isJsonObject(page) && typeof page.html === 'string') pages.set(pageId, { html: page.html });
  return { pages };
}
