/**
 * Loads one file of another machine onto this phone, through the file cache. A complete copy shows at once, before the
 * machine has said whether it is up to date.
 */
import type { StoreApi } from 'zustand/vanilla';
import { admitImageBytes, IMAGE_HEADER_PREFIX_BYTES } from '@/files/stream/imageHeaderGate';
import { openStreamedMedia, type StreamHandle } from '@/files/stream/openStreamedMedia';
import type { FilePreviewKind } from '@/files/stream/planFileFetch';
import {
  evictCachedFile,
  FileChangedError,
  fillCache,
  lookupCachedFile,
  mobileDownloadAllowed,
  nativePreviewBudget,
  readCachedFileBase64,
  readCachedPrefix,
} from '@/sync/cache/fileCache';
import { type FileStat, isSameVersion } from '@/sync/cache/fileCacheIndex';
import { FileAbortedError, fileCacheGeneration } from '@/sync/cache/fileCacheStore';
import { openSessionFileRelay } from '@/sync/files/fileRelay';
import { sessionFileStat } from '@/sync/ops/sessionFiles';
import { PresentationFailure } from '@/text/presentationFailure';
import { asError } from '@/utils/errorText';
import { UNKNOWN_KIND_MAX_BYTES } from '@/utils/filePreview';
import { refusalError } from '@/utils/rpcError';
import { contentOf, OPENINGS_MAX, type SessionFileContent, shownAt } from '../session/loadSessionFile';
import { isPlayed, type StreamedFileState, UNKNOWN_FILE } from './streamedFileState';

export type StreamedFile = {
  machineId: string | undefined;
  sessionId: string;
  /** The path on the file's machine. */
  path: string;
  kind: FilePreviewKind;
  /** Used if the machine reports none. */
  mimeType: string;
};

export type StreamedLoad = ReturnType<typeof startStreamedLoad>;

export function startStreamedLoad(file: StreamedFile, store: StoreApi<StreamedFileState>) {
  const { machineId, sessionId, path, kind } = file;
  const abort = new AbortController();
  const generation = fileCacheGeneration();
  let stream: StreamHandle | null = null;
  let filling: Promise<string> | null = null;
  /** Counts the copies that were shown: content that is still being read for an earlier one is dropped. */
  let renders = 0;

  const isAlive = () => !abort.signal.aborted && generation === fileCacheGeneration();
  const set = (change: Partial<StreamedFileState>) => {
    if (isAlive()) store.setState(change);
  };
  const fail = (error: unknown) => set({ failure: asError(error), preparing: false });
  /** Waits for the result, and ends the load if it has been stopped meanwhile. */
  const whileAlive = async <T>(pending: Promise<T>): Promise<T> => {
    const result = await pending;
    if (!isAlive()) throw new FileAbortedError();
    return result;
  };
  const onProgress = (progress: StreamedFileState['progress']) => set({ progress });

  const load = async () => {
    const statRequest = fetchStat(file);
    // The failure is handled below, where the load waits for the answer.
    statRequest.catch(() => {});
    const early = await whileAlive(lookupCachedFile(machineId, sessionId, path));
    if (early.status === 'hit' && early.stat) {
      await showCopy(early.uri, early.stat);
      const stat = await whileAlive(statRequest.catch(() => null));
      if (!stat) return;
      if (isSameVersion(stat, early.stat)) return set({ stat, verified: true });
      renders += 1;
      set({ ...UNKNOWN_FILE, preparing: false, stat });
      await whileAlive(evictCachedFile(machineId, sessionId, path).catch(() => {}));
      return fetchCold(stat);
    }
    const stat = await whileAlive(statRequest);
    set({ stat });
    const copy = await whileAlive(lookupCachedFile(machineId, sessionId, path, stat));
    if (copy.status !== 'hit') return fetchCold(stat);
    await showCopy(copy.uri, stat);
    set({ verified: true });
  };

  const fetchCold = async (stat: FileStat) => {
    if (kind === 'binary' && stat.size > budgetOf(kind)) {
      return set({ preparing: false, content: { kind: 'binary' } });
    }
    if (!mobileDownloadAllowed(stat.size) || stat.size > budgetOf(kind)) {
      return set({ preparing: false, tooLarge: true });
    }
    if (!isPlayed(kind)) {
      await fill(stat);
      return;
    }

    const relay = await openRelay(stat);
    const opened = await openStreamedMedia({ machineId, sessionId, path, ...relay, onProgress });
    if (!isAlive()) return opened?.stop();
    if (!opened) throw new PresentationFailure('files.streamUnavailable');
    stream = opened;
    const uri = opened.localUrl;
    set({ preparing: false, source: { kind: 'proxy', uri }, content: shownAt(kind, uri) });
  };

  const openRelay = async (seen: FileStat) => {
    const { success, url, size, code, error } = await whileAlive(openSessionFileRelay(sessionId, path));
    if (success && url) {
      if (size === undefined || size === seen.size) return { url, stat: seen };
      // The file was written to since its stat, which happens to logs all the time.
      const stat = await whileAlive(fetchStat(file));
      set({ stat });
      return { url, stat };
    }
    const passes = code === 'relay_unavailable' || code === 'busy';
    throw passes || !error ? new PresentationFailure('files.streamUnavailable') : refusalError(error);
  };

  /** Completes the copy, shows it and resolves with its URI. Callers in the meantime share the same run. */
  const fill = (seen: FileStat): Promise<string> => {
    const fetchCopy = async (known: FileStat, openings = 1): Promise<string> => {
      const { url, stat } = await openRelay(known);
      set({ preparing: false });
      const request = { machineId, sessionId, path, stat, url, signal: abort.signal, onProgress };
      try {
        const uri = await whileAlive(fillCache(request));
        await showCopy(uri, stat);
        return uri;
      } catch (error) {
        if (!(error instanceof FileChangedError)) throw error;
        if (openings === OPENINGS_MAX) throw new PresentationFailure('files.fileKeepsChanging');
        return fetchCopy(await whileAlive(fetchStat(file)), openings + 1);
      }
    };
    filling ??= fetchCopy(seen)
      .catch((error) => {
        set({ progress: null });
        throw error;
      })
      .finally(() => {
        filling = null;
      });
    return filling;
  };

  const showCopy = async (uri: string, stat: FileStat) => {
    renders += 1;
    const render = renders;
    set({
      preparing: false,
      stat,
      source: { kind: 'cache', uri },
      progress: { bytesCached: stat.size, size: stat.size },
      failure: null,
      playerFailed: false,
    });
    try {
      const content = await readContent(file, stat, uri);
      if (render === renders) set({ content, tooLarge: content === null });
    } catch (error) {
      if (render === renders) fail(error);
    }
  };

  /** Resolves with the URI of a complete copy, which is downloaded if needed. A video that plays goes on. */
  const copy = async (): Promise<string> => {
    const { source, playerFailed } = store.getState();
    if (source?.kind === 'cache') return source.uri;
    // A stream whose player has failed may be useless, for instance because the file has changed.
    if (stream && !playerFailed) return stream.startFill();
    if (filling) return filling;
    // The file may have changed since its last stat, and a download must not continue with the bytes of another
    // version.
    const stat = await whileAlive(fetchStat(file));
    set({ stat });
    return fill(stat);
  };

  load().catch(fail);

  return {
    isAlive,
    copy,
    /** Completes the copy, and shows it in place of whatever was shown. */
    async download(): Promise<void> {
      if (store.getState().downloading) return;
      set({ downloading: true });
      try {
        const uri = await copy();
        const { stat, source } = store.getState();
        if (stat && source?.uri !== uri) await showCopy(uri, stat);
      } finally {
        set({ downloading: false });
      }
    },
    /** Reports that the player can't go on. */
    failPlayer: () => set({ playerFailed: true }),
    stop(): void {
      abort.abort();
      stream?.stop();
    },
  };
}

/** The largest file of a kind that is fetched only to be shown. */
function budgetOf(kind: FilePreviewKind): number {
  return kind === 'binary' ? UNKNOWN_KIND_MAX_BYTES : nativePreviewBudget(kind);
}

async function fetchStat({ sessionId, path, mimeType }: StreamedFile): Promise<FileStat> {
  // With a cached answer, one copy could get the bytes of two versions.
  const { success, size, mtimeMs, mime, error } = await sessionFileStat(sessionId, path, { fresh: true });
  if (!success || size === undefined || mtimeMs === undefined) {
    throw refusalError(error || 'Failed to read file');
  }
  return { size, mtimeMs, mime: mime || mimeType };
}

/** Throws for an image that must not be decoded. */
async function checkImage({ machineId, sessionId, path }: StreamedFile, { size }: FileStat): Promise<void> {
  const head = await readCachedPrefix(machineId, sessionId, path, IMAGE_HEADER_PREFIX_BYTES);
  if (!head) {
    await evictCachedFile(machineId, sessionId, path).catch(() => {});
    throw new Error('unable to read cached image header');
  }
  const admission = admitImageBytes(head, { complete: size <= IMAGE_HEADER_PREFIX_BYTES });
  if (!admission.ok) throw new PresentationFailure('files.cannotDisplayBinary');
}

/** Resolves with null for a copy that is too large to be read into memory. */
async function readContent(
  file: StreamedFile,
  stat: FileStat,
  uri: string,
): Promise<SessionFileContent | null> {
  const { machineId, sessionId, path, kind } = file;
  // An empty file shows as empty text, whatever its type.
  if (stat.size === 0) return { kind: 'text', text: '' };
  switch (kind) {
    case 'binary':
    case 'text':
    case 'html':
    case 'office': {
      const maxBytes = budgetOf(kind);
      if (stat.size > maxBytes) return kind === 'binary' ? { kind } : null;
      const copy = await readCachedFileBase64(machineId, sessionId, path);
      if (!copy) throw new Error(`unable to read cached ${kind} file`);
      if (copy.size > maxBytes) return null;
      // The raw bytes need not stay in memory beside the content.
      const { base64: _base64, ...content } = await contentOf(path, copy.base64);
      return content;
    }
    case 'image':
      await checkImage(file, stat);
      return shownAt(kind, uri);
    case 'pdf':
    case 'video':
    case 'audio':
      return shownAt(kind, uri);
  }
}
