/** Copies of the machines' files on this device: downloads them whole, a chunk at a time, and finds and reads them. */
import { publicFetch } from '@/net/publicFetch';
import { nextChunk, validateRangeBody } from './byteRanges';
import {
  changeEntry,
  cutCoverage,
  type FileStat,
  type FileVersion,
  findEntry,
  fullCoverage,
  isSameVersion,
  lookup,
  recordProgress,
  touch,
} from './fileCacheIndex';
import {
  beginCacheDownload,
  evictEntry,
  FileAbortedError,
  fileCacheGeneration,
  fileCacheScope,
  fillsInFlight,
  prepareCacheEntry,
  readIndex,
  scopedCacheKey,
  slotFile,
  updateIndex,
} from './fileCacheStore';

export const FILE_CACHE_CHUNK_BYTES = 1_048_576;
export const FILE_CACHE_CHUNK_TIMEOUT_MS = 30_000;
export const MOBILE_DOWNLOAD_MAX_BYTES = 52_428_800;

const MIB = 1_048_576;

/** The largest file of each kind that a preview on a phone loads. */
const PREVIEW_BUDGET_BYTES = new Map([
  ['text', 4 * MIB],
  ['html', 4 * MIB],
  ['office', 16 * MIB],
  ['pdf', 16 * MIB],
  ['image', 32 * MIB],
  ['video', 50 * MIB],
  ['audio', 50 * MIB],
]);

type MachineId = string | null | undefined;

export type FillCacheRequest = {
  machineId: MachineId;
  sessionId: string;
  path: string;
  stat: FileStat;
  /** Where the relay streams the file. */
  url: string;
  signal?: AbortSignal;
  onProgress?(progress: { bytesCached: number; size: number }): void;
};

export type CachedFileLookup =
  | { status: 'miss' }
  | { status: 'partial'; bytesCached: number }
  | {
      status: 'hit';
      uri: string;
      /** The cached version of the file, for a lookup that named none. */
      stat?: FileStat;
    };

const MISS: CachedFileLookup = { status: 'miss' };

export function mobileDownloadAllowed(size: number | null | undefined): boolean {
  return Number.isSafeInteger(size) && Number(size) >= 0 && Number(size) <= MOBILE_DOWNLOAD_MAX_BYTES;
}

export function nativePreviewBudget(kind: string): number {
  return PREVIEW_BUDGET_BYTES.get(kind) ?? 0;
}

/** Downloads the missing part of a file and resolves to the address of its copy. Simultaneous calls share one download. */
export function fillCache(request: FillCacheRequest): Promise<string> {
  if (!mobileDownloadAllowed(request.stat.size)) {
    return Promise.reject(new Error('Mobile downloads are limited to 50 MiB'));
  }
  if (!fileCacheScope()) return Promise.reject(new Error('not signed in'));
  const key = scopedCacheKey(request.machineId, request.sessionId, request.path);
  return fillsInFlight.run(key, () => {
    const endDownload = beginCacheDownload(key);
    return fill(key, request).finally(endDownload);
  });
}

async function fill(key: string, request: FillCacheRequest): Promise<string> {
  const { path, stat, url, signal, onProgress } = request;
  const { size } = stat;
  const startedIn = fileCacheGeneration();
  const assertWanted = () => {
    if (signal?.aborted || startedIn !== fileCacheGeneration()) throw new FileAbortedError();
  };
  const chunkFrom = (position: number) => nextChunk(position, size, FILE_CACHE_CHUNK_BYTES);

  const { file, entry } = await prepareCacheEntry(key, path, stat, startedIn);
  onProgress?.({ bytesCached: entry.bytesCached, size });
  for (let chunk = chunkFrom(entry.bytesCached); chunk; chunk = chunkFrom(chunk.end + 1)) {
    const { start, end } = chunk;
    assertWanted();
    const bytes = await fetchRange(url, start, end, size, signal).catch((error) => {
      assertWanted();
      throw error;
    });
    await updateIndex(async (index) => {
      const current = findEntry(index, key);
      // The slot may have been deleted and created again meanwhile: then the bytes before this chunk are missing.
      if (!current || !isSameVersion(current, stat) || current.bytesCached < start) throw slotMismatch();
      await file.writeAt(start, bytes);
      return recordProgress(index, key, end + 1, Date.now());
    }, startedIn);
    onProgress?.({ bytesCached: end + 1, size });
  }
  if ((await file.length()) !== size) throw slotMismatch();
  const uri = await file.uri();
  assertWanted();
  return uri;
}

/** The file has changed since its machine offered it. */
export class FileChangedError extends Error {
  override message = 'The file changed on the computer; reopen it';
}

/** Downloads the bytes from start to end, and checks that the answer has exactly these. */
export async function fetchRange(
  url: string,
  start: number,
  end: number,
  size: number,
  signal?: AbortSignal,
): Promise<Uint8Array<ArrayBuffer>> {
  const response = await publicFetch(url, {
    headers: { Range: `bytes=${start}-${end}` },
    credentials: 'omit',
    signal,
    timeoutMs: FILE_CACHE_CHUNK_TIMEOUT_MS,
  });
  const bytes = new Uint8Array(await response.arrayBuffer());
  const { status } = response;
  if (status === 412) throw new FileChangedError();
  if (status !== 206 && status !== 200) throw new Error(`File relay answered HTTP ${status}`);
  if (bytes.length === 0) throw new Error('File relay returned no data');
  const verdict = validateRangeBody({
    status,
    contentRange: response.headers.get('Content-Range'),
    bodyLength: bytes.length,
    requestStart: start,
    requestEnd: end,
    totalSize: size,
  });
  if (!verdict.ok) throw new Error(`Relay range mismatch: ${verdict.reason}`);
  return bytes;
}

/** With the file's current version, only a copy of that version is found; without it, any complete copy. */
export function lookupCachedFile(
  machineId: MachineId,
  sessionId: string,
  path: string,
  version?: FileVersion,
): Promise<CachedFileLookup> {
  const key = scopedCacheKey(machineId, sessionId, path);
  return withinScope(MISS, (startedIn) => findCachedFile(key, startedIn, version));
}

async function findCachedFile(
  key: string,
  startedIn: number,
  version?: FileVersion,
): Promise<CachedFileLookup> {
  const index = await readIndex();
  const entry = findEntry(index, key);
  if (!entry || !Number.isInteger(entry.size) || entry.size < 0) return MISS;
  const found = lookup(index, key, version ?? entry);
  if (found.status !== 'hit') return version ? found : MISS;

  const file = slotFile(entry);
  const length = await file.length();
  if (length === null) return MISS;
  if (length > entry.size) {
    await evictEntry(key, startedIn);
    return MISS;
  }
  if (!version) {
    const { size, mtimeMs, mime } = entry;
    return length === size ? { status: 'hit', uri: await file.uri(), stat: { size, mtimeMs, mime } } : MISS;
  }
  if (length < entry.size) {
    await updateIndex(
      (latest) => changeEntry(latest, key, (current) => cutCoverage(current, length)),
      startedIn,
    );
    return length > 0 ? { status: 'partial', bytesCached: length } : MISS;
  }
  // The copy is valid even if its use can't be recorded.
  await updateIndex((latest) => touch(latest, key, Date.now()), startedIn).catch(() => {});
  return { status: 'hit', uri: await file.uri() };
}

/** Null unless the copy is complete. */
export function readCachedFileBase64(
  machineId: MachineId,
  sessionId: string,
  path: string,
): Promise<{ base64: string; size: number } | null> {
  const key = scopedCacheKey(machineId, sessionId, path);
  return withinScope(null, async () => {
    const entry = findEntry(await readIndex(), key);
    if (!entry || !fullCoverage(entry)) return null;
    const file = slotFile(entry);
    if ((await file.length()) !== entry.size) return null;
    return { base64: await file.base64(), size: entry.size };
  });
}

/** The first bytes of a copy, which need not be complete. */
export function readCachedPrefix(
  machineId: MachineId,
  sessionId: string,
  path: string,
  maxBytes: number,
): Promise<Uint8Array<ArrayBuffer> | null> {
  const key = scopedCacheKey(machineId, sessionId, path);
  return withinScope(null, async () => {
    const entry = findEntry(await readIndex(), key);
    // A player may have written only a later part: the slot then begins with zeros that are not the file's.
    const length = Math.min(maxBytes, entry?.bytesCached ?? 0);
    return entry && length > 0 ? slotFile(entry).readAt(0, length) : null;
  });
}

export async function evictCachedFile(
  machineId: MachineId,
  sessionId: string,
  path: string,
  startedIn = fileCacheGeneration(),
): Promise<void> {
  try {
    await evictEntry(scopedCacheKey(machineId, sessionId, path), startedIn);
  } catch (error) {
    // In another generation, the file no longer belongs to the caller.
    if (startedIn === fileCacheGeneration()) throw error;
  }
}

/** Resolves to `nothing` when the read fails or the account has changed meanwhile. */
async function withinScope<T>(nothing: T, read: (startedIn: number) => Promise<T>): Promise<T> {
  if (!fileCacheScope()) return nothing;
  const startedIn = fileCacheGeneration();
  const found = await read(startedIn).catch(() => nothing);
  return startedIn === fileCacheGeneration() ? found : nothing;
}

export function slotMismatch(): Error {
  return new Error('cache slot size mismatch');
}
