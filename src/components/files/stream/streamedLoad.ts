/**
 * Brings one file of another machine onto this phone, by way of the file cache. A complete copy shows at once, before the
 * machine has said whether it still is what the file holds.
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
import { aborted, fileCacheGeneration } from '@/sync/cache/fileCacheStore';
import { openSessionFileRelay } from '@/sync/files/fileRelay';
import { sessionFileStat } from '@/sync/ops/sessionFiles';
import { PresentationFailure } from '@/text/presentationFailure';
import { failureText } from '@/utils/errorText';
import { UNKNOWN_KIND_MAX_BYTES } from '@/utils/filePreview';
import { refusalError } from '@/utils/rpcError';
import { contentOf, OPENINGS_MAX, type SessionFileContent, shownAt } from '../session/loadSessionFile';
import { isPlayed, type StreamedFileState, UNKNOWN_FILE } from './streamedFileState';

export type StreamedFile = {
  machineId: string | undefined;
  sessionId: string;
  /** On its machine. */
  path: string;
  kind: FilePreviewKind;
  /** Counts when the machine names none. */
  mimeType: string;
};

export type StreamedLoad = ReturnType<typeof startStreamedLoad>;

export function startStreamedLoad(file: StreamedFile, store: StoreApi<StreamedFileState>) {
  const { machineId, sessionId, path, kind } = file;
  const abort = new AbortController();
  const generation = fileCacheGeneration();
  let stream: StreamHandle | null = null;
  let filling: Promise<string> | null = null;
  /** Counts up when what is being made of a copy must not show any more. */
  let renders = 0;

  const isAlive = () => !abort.signal.aborted && generation === fileCacheGeneration();
  const set = (change: Partial<StreamedFileState>) => {
    if (isAlive()) store.setState(change);
  };
  const fail = (error: unknown) =>
    set({ failure: error instanceof Error ? error : new Error(failureText(error)), preparing: false });
  /** Waits, and ends a load that nobody needs any more. */
  const whileAlive = async <T>(pending: Promise<T>): Promise<T> => {
    const result = await pending;
    if (!isAlive()) throw aborted();
    return result;
  };
  const onProgress = (progress: StreamedFileState['progress']) => set({ progress });

  const load = async () => {
    const asked = askStat(file);
    // Its failure counts only once the load waits for it.
    asked.catch(() => {});
    const early = await whileAlive(lookupCachedFile(machineId, sessionId, path));
    if (early.status === 'hit' && early.stat) {
      await showCopy(early.uri, early.stat);
      const stat = await whileAlive(asked.catch(() => null));
      if (!stat) return;
      if (isSameVersion(stat, early.stat)) return set({ stat, verified: true });
      renders += 1;
      set({ ...UNKNOWN_FILE, preparing: false, stat });
      await whileAlive(evictCachedFile(machineId, sessionId, path).catch(() => {}));
      return fetchCold(stat);
    }
    const stat = await whileAlive(asked);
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
      // It has been written to since it was looked at, as happens to logs all the time.
      const stat = await whileAlive(askStat(file));
      set({ stat });
      return { url, stat };
    }
    const passes = code === 'relay_unavailable' || code === 'busy';
    throw passes || !error ? new PresentationFailure('files.streamUnavailable') : new Error(error);
  };

  /** Completes the copy, shows it, and gives its address. Whoever asks meanwhile gets the same. */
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
        return fetchCopy(await whileAlive(askStat(file)), openings + 1);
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

  /** The address of a complete copy, which is fetched if need be. A film that plays goes on. */
  const copy = async (): Promise<string> => {
    const { source, playerFailed } = store.getState();
    if (source?.kind === 'cache') return source.uri;
    // A stream that has failed its player may be of no use any more, as after a change of the file.
    if (stream && !playerFailed) return stream.startFill();
    if (filling) return filling;
    // The file may have changed since it was looked at, and another version must not go on where this one broke off.
    const stat = await whileAlive(askStat(file));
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
    /** The player can't go on. */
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

async function askStat({ sessionId, path, mimeType }: StreamedFile): Promise<FileStat> {
  // An older answer could put the bytes of two versions into one copy.
  const { success, size, mtimeMs, mime, error } = await sessionFileStat(sessionId, path, { fresh: true });
  if (!success || size === undefined || mtimeMs === undefined) {
    throw refusalError(error || 'Failed to read file');
  }
  return { size, mtimeMs, mime: mime || mimeType };
}

/** Fails for a picture that must not be decoded. */
async function checkImage({ machineId, sessionId, path }: StreamedFile, { size }: FileStat): Promise<void> {
  const head = await readCachedPrefix(machineId, sessionId, path, IMAGE_HEADER_PREFIX_BYTES);
  if (!head) {
    await evictCachedFile(machineId, sessionId, path).catch(() => {});
    throw new Error('unable to read cached image header');
  }
  const admission = admitImageBytes(head, { complete: size <= IMAGE_HEADER_PREFIX_BYTES });
  if (!admission.ok) throw new Error(admission.reason);
}

/** Null for a copy that is too large to be read into memory. */
async function readContent(
  file: StreamedFile,
  stat: FileStat,
  uri: string,
): Promise<SessionFileContent | null> {
  const { machineId, sessionId, path, kind } = file;
  // There is no picture or page without bytes.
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
      // Only its content stays in memory.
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
