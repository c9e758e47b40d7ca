/**
 * One file of another machine that a player reads while it is still being fetched. Its chunks go into the file cache, whose
 * index alone knows which are there: a download, a second player and a later visit share them.
 */
import type { CacheFile } from '@/platform/cacheFiles';
import { type ByteRange, chunkIndices, chunkRangeAt } from '@/sync/cache/byteRanges';
import { FILE_CACHE_CHUNK_BYTES, fetchRange, slotMismatch } from '@/sync/cache/fileCache';
import {
  cachedBytes,
  coverage,
  type FileStat,
  findEntry,
  isSameVersion,
  recordRange,
} from '@/sync/cache/fileCacheIndex';
import {
  beginCacheDownload,
  FileAbortedError,
  fileCacheGeneration,
  readIndex,
  updateIndex,
} from '@/sync/cache/fileCacheStore';
import { InflightDedupe } from '@/utils/InflightDedupe';

type StreamProgress = { bytesCached: number; size: number };

export type MediaStreamOptions = {
  /** The key of `file` in the file cache. */
  key: string;
  file: CacheFile;
  /** The generation of the cache to which both belong. */
  generation: number;
  stat: FileStat;
  relayUrl: string;
  onProgress?: (progress: StreamProgress) => void;
};

export type MediaStream = ReturnType<typeof createMediaStream>;

export function createMediaStream({ key, file, generation, stat, relayUrl, onProgress }: MediaStreamOptions) {
  const { size } = stat;
  const abort = new AbortController();
  const fetches = new InflightDedupe<void>();
  let filling: Promise<string> | null = null;

  const isStale = () => abort.signal.aborted || generation !== fileCacheGeneration();
  const assertCurrent = () => {
    if (isStale()) throw new FileAbortedError();
  };

  /** Null once the file was evicted, or replaced by another version. */
  const findOwnEntry = async () => {
    const entry = findEntry(await readIndex(), key);
    return entry && isSameVersion(entry, stat) ? entry : null;
  };

  const reportProgress = async () => {
    const entry = await findOwnEntry();
    if (entry && !isStale()) onProgress?.({ bytesCached: cachedBytes(entry), size });
  };

  const fetchChunk = async ([start, end]: ByteRange) => {
    const bytes = await fetchRange(relayUrl, start, end, size, abort.signal);
    assertCurrent();
    await updateIndex(async (index) => {
      const entry = findEntry(index, key);
      // Without its entry, the chunk would be written into another file's slot.
      if (!entry || !isSameVersion(entry, stat)) throw slotMismatch();
      await file.writeAt(start, bytes);
      return recordRange(index, key, [start, end], Date.now());
    }, generation);
    await reportProgress();
  };

  const ensureChunk = async (number: number) => {
    assertCurrent();
    const [start, end] = chunkRangeAt(number, size, FILE_CACHE_CHUNK_BYTES);
    const entry = await findOwnEntry();
    const isCached = entry && coverage(entry).some(([from, to]) => from <= start && end <= to);
    if (!isCached) await fetches.run(String(number), () => fetchChunk([start, end]));
  };

  const fill = async () => {
    const endDownload = beginCacheDownload(key);
    try {
      for (const number of chunkIndices(0, size - 1, FILE_CACHE_CHUNK_BYTES)) await ensureChunk(number);
      assertCurrent();
      if ((await file.length()) !== size) throw slotMismatch();
      await reportProgress();
      return await file.uri();
    } finally {
      endDownload();
    }
  };

  return {
    stat,
    isStale,
    reportProgress,
    /** Resolves to the bytes from start to end, or to null when the stream has ended meanwhile. */
    async read(start: number, end: number): Promise<Uint8Array<ArrayBuffer> | null> {
      try {
        for (const number of chunkIndices(start, end, FILE_CACHE_CHUNK_BYTES)) await ensureChunk(number);
        const length = end - start + 1;
        const bytes = await file.readAt(start, length);
        if (isStale()) return null;
        // Another version has taken the slot. The player must not get a part of it.
        if (bytes.length !== length) throw slotMismatch();
        return bytes;
      } catch (error) {
        if (isStale()) return null;
        throw error;
      }
    },
    /** Completes the copy and resolves to its address. After a failure, another call continues where it stopped. */
    startFill(): Promise<string> {
      filling ??= fill().catch((error) => {
        filling = null;
        throw error;
      });
      return filling;
    },
    /** Aborts the fetches, and with them whatever waits for one. */
    stop(): void {
      abort.abort();
    },
  };
}
