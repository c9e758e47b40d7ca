/**
 * The definitions of the user's own entries, which change whatever the order in which changes arrive, and those of the
 * entries that can be shown.
 */
import { isJsonObject } from '@/utils/json';
import { readRows } from '@/utils/lenient';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { rememberEach } from '@/utils/remember';
import { isAllowedHttpsUrl } from './publicAddress';
import {
  bySlotOrder,
  decodeKvValue,
  isSlotId,
  parseKey,
  type SlotEntry,
  SlotEntrySchema,
  UI_SLOT_SCHEMA_VERSION,
  type UserSlotManifest,
} from './slotFormat';
import { slotAcceptsTarget } from './slotRegistry';

/** Without a value the key was deleted. */
export type SlotChange = { key: string; value: string | null; version: number };

export type UserSlotRecord = {
  manifest: UserSlotManifest | null;
  pages: ReadonlyMap<string, { html: string }>;
  /** The last version seen of each key. */
  versions: ReadonlyMap<string, number>;
  /** The server has a manifest in a newer format than this app reads. */
  needsUpdate: boolean;
};

export type UserSlots = ReadonlyMap<string, UserSlotRecord>;

export type UserSlotEntry = { slug: string; entry: SlotEntry };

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
    const record = next.get(key.slug) ?? NO_RECORD;
    if ((record.versions.get(change.key) ?? -1) > change.version) continue;
    const versions = new Map(record.versions).set(change.key, change.version);
    const changed =
      key.kind === 'manifest' ? readManifest(record, change) : readPage(record, key.pageId, change);
    next.set(key.slug, { ...record, ...changed, versions });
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

function readPage(record: UserSlotRecord, pageId: string, { value }: SlotChange): Partial<UserSlotRecord> {
  const pages = new Map(record.pages);
  const page = decodeKvValue(value);
  if (value === null) pages.delete(pageId);
  else if (isJsonObject(page) && typeof page.html === 'string') pages.set(pageId, { html: page.html });
  return { pages };
}

/** Definitions are loaded again and again. Unchanged ones keep their identity, so that no view renders again. */
export function keepAlike(current: UserSlots, next: UserSlots): UserSlots {
  const kept = [...next].map(([slug, record]): [string, UserSlotRecord] => {
    const before = current.get(slug);
    if (!before || before === record) return [slug, record];
    return [slug, plainDataEqual(plain(before), plain(record)) ? before : record];
  });
  const isSame = current.size === next.size && kept.every(([slug, record]) => current.get(slug) === record);
  return isSame ? current : new Map(kept);
}

const plain = ({ pages, versions, ...record }: UserSlotRecord) => ({
  ...record,
  pages: Object.fromEntries(pages),
  versions: Object.fromEntries(versions),
});

const NO_ENTRIES: readonly UserSlotEntry[] = [];

/**
 * The entries of one slot, in the order in which they are shown. The list is cached for the same definitions, since
 * every message reads it.
 */
export function entriesForSlot(slots: UserSlots, slot: string): readonly UserSlotEntry[] {
  return entriesBySlot(slots).get(slot) ?? NO_ENTRIES;
}

const entriesBySlot = rememberEach((slots: UserSlots) => {
  const entries = [...slots]
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([slug, record]) => renderableEntries(record).map((entry) => ({ slug, entry })))
    .sort(bySlotOrder);
  const bySlot = new Map<string, UserSlotEntry[]>();
  for (const added of entries) {
    const { slot } = added.entry;
    bySlot.set(slot, [...(bySlot.get(slot) ?? []), added]);
  }
  return bySlot;
});

/** Null for an entry that is gone, switched off or can't be shown. */
export function findEntry(slots: UserSlots, slug: string, entryId: string): UserSlotEntry | null {
  const record = slots.get(slug);
  const entry = record && renderableEntries(record).find(({ id }) => id === entryId);
  return entry ? { slug, entry } : null;
}

/** The HTML of the page that an entry opens. Undefined for an entry that opens a website. */
export function entryPageHtml(slots: UserSlots, { slug, entry }: UserSlotEntry): string | undefined {
  return entry.target.kind === 'page' ? slots.get(slug)?.pages.get(entry.target.page)?.html : undefined;
}

const renderableEntries = rememberEach(({ manifest, pages }: UserSlotRecord): SlotEntry[] => {
  const declared = objectsIn(manifest?.pages);
  const hasPage = (id: string) => pages.has(id) && declared.some((page) => page.id === id);
  const enabled = objectsIn(manifest?.entries).filter(({ disabled }) => disabled !== true);
  return readRows(enabled, SlotEntrySchema).filter(({ id, slot, target }) => {
    // A call needs a plugin on a machine, which the user's entries don't have.
    const opens =
      target.kind === 'page' ? hasPage(target.page) : target.kind === 'url' && isAllowedHttpsUrl(target.url);
    return opens && isSlotId(id) && slotAcceptsTarget(slot, target.kind);
  });
});

/** The entries or pages of a manifest, whose author may have written anything. */
export function objectsIn(list: unknown): Record<string, unknown>[] {
  return Array.isArray(list) ? list.filter(isJsonObject) : [];
}
