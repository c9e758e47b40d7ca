/**
 * The session file cache on this device: one directory with a slot for each cached file and the index of all of them. The
 * account can change during every wait, and the cache can be emptied: each operation notes the generation when it starts,
 * and fails with "aborted" once that has changed.
 */
import { type CacheDirectory, type CacheFile, cacheFiles } from '@/platform/cacheFiles';
import { AsyncLock } from '@/utils/AsyncLock';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { createListeners } from '@/utils/listeners';
import type { ByteRange } from './byteRanges';
import {
  createEntry,
  cutCoverage,
  emptyIndex,
  type FileCacheEntry,
  type FileCacheIndex,
  type FileStat,
  findEntry,
  isSameVersion,
  parseIndex,
  planEviction,
  recordRange,
  removeEntry,
  upsertEntry,
} from './fileCacheIndex';

/** The server's address and the user whose files these are. */
export type FileCacheScope = { server: string; user: string };

type Change = (index: FileCacheIndex) => FileCacheIndex | Promise<FileCacheIndex>;

export const FILE_CACHE_MAX_BYTES = 1_073_741_824;

const INDEX_FILE = 'index.json';

const directory = cacheFiles('session-files');
const updates = new AsyncLock();

let scope: FileCacheScope | null = null;
let generation = 0;
/** Shared by all accounts, whose keys differ. */
let index: FileCacheIndex | null = null;
let loading: { generation: number; index: Promise<FileCacheIndex> } | null = null;

/** The downloads of whole files under way, by key. */
export const fillsInFlight = new InflightDedupe<string>();
const downloads = new Map<string, number>();
const changeListeners = createListeners('file cache');
const scopeListeners = createListeners('file cache scope');

export function fileCacheScope(): FileCacheScope | null {
  return scope;
}

export function fileCacheGeneration(): number {
  return generation;
}

export function configureFileCacheScope(server: string, user: string): void {
  if (scope?.server === server && scope.user === user) return;
  beginGeneration({ server, user });
}

export function clearFileCacheScope(): void {
  forgetIndex();
  beginGeneration(null);
}

/** For the sign-out. */
export async function clearFileCache(): Promise<void> {
  clearFileCacheScope();
  await deleteFiles();
}

/** Frees the space without a sign-out. */
export async function purgeFileCacheKeepScope(): Promise<void> {
  forgetIndex();
  beginGeneration(scope);
  await deleteFiles();
  changeListeners.emit();
}

/** The listener is called for every change of the index and of the downloads. */
export function subscribeFileCache(listener: () => void): () => void {
  return changeListeners.subscribe(listener);
}

/** The listener is called when the account changes or the cache is emptied: earlier reads and downloads are void then. */
export function onFileCacheScopeInvalidation(listener: () => void): () => void {
  return scopeListeners.subscribe(listener);
}

/** The same path has another key for each server, account, machine and session. */
export function scopedCacheKey(
  machineId: string | null | undefined,
  sessionId: string,
  path: string,
): string {
  return JSON.stringify([scope?.server ?? '', scope?.user ?? '', machineId ?? '', sessionId, path]);
}

export function cacheDir(): CacheDirectory {
  return directory;
}

export function slotFile({ fileName }: FileCacheEntry): CacheFile {
  return directory.file(fileName);
}

export function readIndex(): Promise<FileCacheIndex> {
  if (index) return Promise.resolve(index);
  if (loading?.generation !== generation) loading = { generation, index: loadIndex(generation) };
  return loading.index;
}

/** Changes the newest index, and slots along with it, after all earlier changes; then stores the result. */
export function updateIndex(change: Change, startedIn = generation): Promise<FileCacheIndex> {
  return updates.inLock(async () => {
    assertGeneration(startedIn);
    const before = await readIndex();
    assertGeneration(startedIn);
    const after = await change(before);
    assertGeneration(startedIn);
    if (after === before) return before;
    index = after;
    await directory.file(INDEX_FILE).replaceText(JSON.stringify(after));
    assertGeneration(startedIn);
    changeListeners.emit();
    return after;
  });
}

/** Makes room for a file and returns its slot and its entry. The cached bytes of another version are dropped. */
export async function prepareCacheEntry(
  key: string,
  path: string,
  stat: FileStat,
  startedIn = generation,
): Promise<{ file: CacheFile; entry: FileCacheEntry }> {
  const prepared = await updateIndex(async (before) => {
    const current = findEntry(before, key);
    const isSameFile = current !== undefined && isSameVersion(current, stat);
    const entry = isSameFile ? current : createEntry(key, path, stat);
    const file = slotFile(entry);
    const length = isSameFile ? await file.length() : null;
    const isUsable = length !== null && length <= stat.size;
    if (!isUsable) await file.create();
    // The system deletes slots to free space: a new one must not count as having the old one's bytes.
    const cached = cutCoverage(entry, isUsable ? length : 0);
    return upsertEntry(before, { ...cached, lastAccess: Date.now() });
  }, startedIn);

  for (const { key: evicted } of planEviction(prepared, FILE_CACHE_MAX_BYTES, key)) {
    await evictEntry(evicted, startedIn);
  }
  const entry = findEntry(await readIndex(), key);
  assertGeneration(startedIn);
  // Another download may have evicted the entry meanwhile.
  if (!entry) throw new FileAbortedError();
  return { file: slotFile(entry), entry };
}

export async function evictEntry(key: string, startedIn = generation): Promise<void> {
  await updateIndex(async (before) => {
    const entry = findEntry(before, key);
    if (entry) await slotFile(entry).delete();
    return removeEntry(before, key);
  }, startedIn);
}

export async function markRangeCached(key: string, range: ByteRange, startedIn = generation): Promise<void> {
  await updateIndex((before) => recordRange(before, key, range, Date.now()), startedIn);
}

export async function cachedFileOnDisk(key: string): Promise<{ bytes: number; uri: string | null }> {
  const entry = findEntry(await readIndex(), key);
  const file = entry && slotFile(entry);
  const bytes = await file?.length();
  return file && typeof bytes === 'number' ? { bytes, uri: await file.uri() } : { bytes: 0, uri: null };
}

export function readAt(file: CacheFile, offset: number, length: number): Promise<Uint8Array<ArrayBuffer>> {
  return file.readAt(offset, length);
}

export function writeAt(file: CacheFile, offset: number, bytes: Uint8Array<ArrayBuffer>): Promise<void> {
  return file.writeAt(offset, bytes);
}

/** Marks a file as being downloaded until the returned function is called. */
export function beginCacheDownload(key: string): () => void {
  const change = (by: number) => {
    const running = (downloads.get(key) ?? 0) + by;
    if (running > 0) downloads.set(key, running);
    else downloads.delete(key);
    changeListeners.emit();
  };
  change(1);
  let isOver = false;
  return () => {
    if (!isOver) change(-1);
    isOver = true;
  };
}

export function isCacheDownloading(key: string): boolean {
  return downloads.has(key);
}

/** Resets the memory to its state at the app's start, except for the listeners of the scope. */
export function __resetFileCacheMemo(): void {
  forgetIndex();
  fillsInFlight.clear();
  downloads.clear();
  changeListeners.clear();
  scope = null;
  generation = 0;
}

/** The caller has given up the file, or another account has signed in. */
export class FileAbortedError extends Error {
  override message = 'aborted';
}

function assertGeneration(startedIn: number): void {
  if (startedIn !== generation) throw new FileAbortedError();
}

function beginGeneration(next: FileCacheScope | null): void {
  scope = next;
  generation += 1;
  // The running downloads are about to fail, so no new caller may join them.
  fillsInFlight.clear();
  changeListeners.emit();
  scopeListeners.emit();
}

function forgetIndex(): void {
  index = null;
  loading = null;
}

async function loadIndex(startedIn: number): Promise<FileCacheIndex> {
  // Without a readable index, the cache starts empty.
  const text = await directory
    .file(INDEX_FILE)
    .text()
    .catch(() => null);
  const stored = parseIndex(text);
  if (startedIn !== generation) return stored;
  index ??= stored;
  return index;
}

/**
 * Waits for the updates under way, whose files would otherwise outlive the deletion. Ignores a failure, about which nobody
 * could do anything.
 */
async function deleteFiles(): Promise<void> {
  const startedIn = generation;
  const remove = async () => {
    if (startedIn !== generation) return;
    await directory.delete();
    // The old one may have been read again while the deletion waited for its turn.
    index = emptyIndex();
  };
  await updates.inLock(remove).catch(() => {});
}
