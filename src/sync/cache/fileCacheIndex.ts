/**
 * The index of the session file cache: which files of the machines lie on this device, and which of their bytes. Each change
 * returns a new index, or the same one if it changes nothing.
 */
import { z } from 'zod';
import { parseJson } from '@/utils/json';
import { type ByteRange, holes, mergeRanges } from './byteRanges';

/** A file as its machine describes it. */
export type FileStat = { size: number; mtimeMs: number; mime: string };

export type FileVersion = Pick<FileStat, 'size' | 'mtimeMs'>;

export type FileCacheEntry = FileStat & {
  key: string;
  /** The file on this device, its slot. */
  fileName: string;
  /** How many bytes are cached from the file's start on. */
  bytesCached: number;
  /** Cached bytes anywhere in the file, merged; absent when there are none. */
  ranges?: readonly ByteRange[];
  lastAccess: number;
};

export type FileCacheIndex = { v: 1; entries: Readonly<Record<string, FileCacheEntry>> };

export type IndexLookup =
  { status: 'miss' } | { status: 'partial'; bytesCached: number } | { status: 'hit'; entry: FileCacheEntry };

const EXTENSION_MAX_LENGTH = 8;
/** Makes the second half of a slot's name differ from the first; the index keeps the names, so any text serves. */
const SECOND_HASH_PREFIX = 'slot:';

/** A pair that can't be read counts as a range without bytes. */
const RangeSchema = z.tuple([z.number(), z.number()]).catch([0, -1]);

const EntrySchema = z.object({
  fileName: z.string(),
  size: z.number(),
  mtimeMs: z.number(),
  mime: z.string().catch('application/octet-stream'),
  bytesCached: z.number(),
  ranges: z.array(RangeSchema).catch([]),
  lastAccess: z.number(),
});

const IndexSchema = z.object({ v: z.literal(1), entries: z.record(z.string(), z.unknown()) });

export function emptyIndex(): FileCacheIndex {
  return { v: 1, entries: {} };
}

/** Keeps the entries that can be read; a foreign or broken text becomes an empty index. */
export function parseIndex(text: string | null): FileCacheIndex {
  const stored = IndexSchema.safeParse(parseJson(text)).data?.entries ?? {};
  const entries = Object.entries(stored).flatMap(([key, value]) => {
    const { data } = EntrySchema.safeParse(value);
    if (!data) return [];
    const entry = { ...data, key, bytesCached: clamp(data.bytesCached, data.size) };
    return [[key, withRanges(entry, mergeRanges(data.ranges))] as const];
  });
  return { v: 1, entries: Object.fromEntries(entries) };
}

export function findEntry(index: FileCacheIndex, key: string): FileCacheEntry | undefined {
  return Object.hasOwn(index.entries, key) ? index.entries[key] : undefined;
}

/** The name of a file's slot. It keeps the extension, by which viewers and players recognise the type. */
export function cacheFileName(key: string, path: string): string {
  const [, ...afterDots] = (path.split('/').at(-1) ?? '').split('.');
  const extension = (afterDots.at(-1) ?? '')
    .toLowerCase()
    .replace(/[^a-z0-9]/g, '')
    .slice(0, EXTENSION_MAX_LENGTH);
  return fnv1a(key) + fnv1a(SECOND_HASH_PREFIX + key) + (extension && `.${extension}`);
}

/** 32-bit FNV-1a over the text's 16-bit units, as 8 hexadecimal digits. */
function fnv1a(text: string): string {
  let hash = 2_166_136_261;
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 16_777_619);
  return (hash >>> 0).toString(16).padStart(8, '0');
}

/** Every cached byte of a file, whether it came with the download from the start or with a player's jumps. */
export function coverage({ size, bytesCached, ranges = [] }: FileCacheEntry): ByteRange[] {
  return cutRanges([[0, bytesCached - 1], ...ranges], size);
}

export function fullCoverage(entry: FileCacheEntry): boolean {
  return holes(entry.size, coverage(entry)).length === 0;
}

export function cachedBytes(entry: FileCacheEntry): number {
  return coverage(entry).reduce((sum, [start, end]) => sum + end - start + 1, 0);
}

export function isSameVersion(a: FileVersion, b: FileVersion): boolean {
  return a.size === b.size && a.mtimeMs === b.mtimeMs;
}

export function lookup(index: FileCacheIndex, key: string, version: FileVersion): IndexLookup {
  const entry = findEntry(index, key);
  if (!entry || !isSameVersion(entry, version)) return { status: 'miss' };
  return fullCoverage(entry)
    ? { status: 'hit', entry }
    : { status: 'partial', bytesCached: entry.bytesCached };
}

export function touch(index: FileCacheIndex, key: string, now: number): FileCacheIndex {
  return changeEntry(index, key, (entry) => ({ ...entry, lastAccess: now }));
}

export function removeEntry(index: FileCacheIndex, key: string): FileCacheIndex {
  if (!findEntry(index, key)) return index;
  const { [key]: _removed, ...entries } = index.entries;
  return { v: 1, entries };
}

/** Records that the first `bytesCached` bytes of the file are cached. */
export function recordProgress(
  index: FileCacheIndex,
  key: string,
  bytesCached: number,
  now: number,
): FileCacheIndex {
  return changeEntry(index, key, (entry) => ({
    ...entry,
    bytesCached: clamp(bytesCached, entry.size),
    lastAccess: now,
  }));
}

export function recordRange(
  index: FileCacheIndex,
  key: string,
  range: ByteRange,
  now: number,
): FileCacheIndex {
  return changeEntry(index, key, (entry) => {
    const ranges = mergeRanges([...coverage(entry), range]);
    const [start, end] = ranges[0] ?? [0, -1];
    const bytesCached = start === 0 ? clamp(end + 1, entry.size) : 0;
    return withRanges({ ...entry, bytesCached, lastAccess: now }, ranges);
  });
}

/** The entry without the ranges beyond `length`, the actual size of its slot. */
export function cutCoverage(entry: FileCacheEntry, length: number): FileCacheEntry {
  const cached = coverage(entry);
  if ((cached.at(-1)?.[1] ?? -1) < length) return entry;
  const bytesCached = Math.min(entry.bytesCached, length);
  return withRanges({ ...entry, bytesCached }, cutRanges(cached, length));
}

/** An entry for a file of which nothing is cached yet. */
export function createEntry(key: string, path: string, { size, mtimeMs, mime }: FileStat): FileCacheEntry {
  return { key, fileName: cacheFileName(key, path), size, mtimeMs, mime, bytesCached: 0, lastAccess: 0 };
}

export function upsertEntry(index: FileCacheIndex, entry: FileCacheEntry): FileCacheIndex {
  return { v: 1, entries: { ...index.entries, [entry.key]: entry } };
}

export function changeEntry(
  index: FileCacheIndex,
  key: string,
  change: (entry: FileCacheEntry) => FileCacheEntry,
): FileCacheIndex {
  const entry = findEntry(index, key);
  const changed = entry && change(entry);
  return changed && changed !== entry ? upsertEntry(index, changed) : index;
}

/**
 * Chooses the files that were used longest ago, until the others fit. Files count with their full size, so that a download
 * has its room from the start.
 */
export function planEviction(index: FileCacheIndex, maxBytes: number, keptKey: string): FileCacheEntry[] {
  const entries = Object.values(index.entries);
  let total = entries.reduce((sum, { size }) => sum + size, 0);
  const evicted: FileCacheEntry[] = [];
  const oldestFirst = entries
    .filter(({ key }) => key !== keptKey)
    .sort((a, b) => a.lastAccess - b.lastAccess);
  for (const entry of oldestFirst) {
    if (total <= maxBytes) break;
    total -= entry.size;
    evicted.push(entry);
  }
  return evicted;
}

function withRanges({ ranges: _former, ...entry }: FileCacheEntry, ranges: ByteRange[]): FileCacheEntry {
  return ranges.length > 0 ? { ...entry, ranges } : entry;
}

function cutRanges(ranges: readonly ByteRange[], length: number): ByteRange[] {
  return mergeRanges(ranges.map(([start, end]) => [start, Math.min(end, length - 1)]));
}

function clamp(bytes: number, size: number): number {
  return Math.min(Math.max(0, bytes), size);
}
