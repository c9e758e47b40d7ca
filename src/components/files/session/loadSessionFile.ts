/** Loads a file from a conversation's machine, in the way that its type, its size and this device allow. */
import { decodeBase64 } from '@/encryption/base64';
import {
  fetchImageToBlobUrl,
  revokeImageBlobUrl,
  STREAM_WEB_IMAGE_MAX_BYTES,
} from '@/files/stream/fetchImageToBlobUrl';
import { fileText } from '@/files/stream/fileText';
import { ImageRefusedError } from '@/files/stream/imageHeaderGate';
import { splitParent } from '@/files/stream/localFilePath';
import {
  canShowInPlace,
  type FileFetchPlan,
  type FilePreviewKind,
  localTooLargeFallback,
  maxBytesOf,
  planFileFetch,
} from '@/files/stream/planFileFetch';
import { fetchRelayFileToBase64, RELAY_OFFICE_MAX_BYTES, RelayFileError } from '@/files/stream/relayFile';
import { withDeadline } from '@/net/abort';
import { localFileActions } from '@/platform/localFileActions';
import { platformName } from '@/platform/runningApp';
import { lookupCachedFile } from '@/sync/cache/fileCache';
import { openSessionFileRelay } from '@/sync/files/fileRelay';
import { machineIdForSession } from '@/sync/ops/envelope';
import {
  type DirectoryListing,
  sessionListDirectory,
  sessionReadFile,
  sessionSupportsFileStream,
} from '@/sync/ops/sessionFiles';
import { fetchDaemonHello } from '@/sync/socket/daemonHello';
import { MachineOfflineError } from '@/sync/socket/machineOffline';
import { storage } from '@/sync/store/storage';
import { PresentationFailure } from '@/text/presentationFailure';
import { previewKindForPath, UNKNOWN_KIND_MAX_BYTES } from '@/utils/filePreview';
import { mimeForLocalPath } from '@/utils/mimeForLocalPath';
import { refusalError } from '@/utils/rpcError';
import { imageUri } from '../attachment/loadAttachment';
import type { NativeFile } from '../viewer/NativeFilePreview';
import { openOfficeFile } from '../viewer/openOfficeFile';

export type SessionFileRequest = {
  sessionId: string;
  /** Empty when the link to the file could not be read. */
  path: string;
  /** Where the file lies on this device, if it does. */
  localPath: string | null;
};

export type FolderEntry = DirectoryListing['entries'][number];

export type SessionFileContent =
  | { kind: 'text' | 'html'; text: string }
  /** A "blob:" URL has to be revoked after use. */
  | { kind: 'image'; uri: string }
  | { kind: 'native'; file: NativeFile }
  | { kind: 'folder'; entries: readonly FolderEntry[] }
  /** The app has no view for this file. */
  | { kind: 'binary' }
  /** Another application on this device may open the file. */
  | { kind: 'external' }
  /** The file comes through a phone's file cache. */
  | { kind: 'streamed'; previewKind: FilePreviewKind };

/** `base64` holds the whole file, if it was read whole. */
export type SessionFile = SessionFileContent & { base64?: string };

/** Without a connection, the call would be retried for more than a minute. */
const HELLO_WAIT_MS = 10_000;
/** The number of attempts for a file that changes each time it is read. */
export const OPENINGS_MAX = 5;

function filePreviewKind(path: string): FilePreviewKind {
  const kind = previewKindForPath(path);
  return kind === 'web' ? 'html' : kind;
}

/** Whether the file may be text, judging by its name. */
export function mayHoldText(path: string): boolean {
  const kind = filePreviewKind(path);
  return kind === 'text' || kind === 'binary';
}

export async function loadSessionFile(
  { sessionId, path, localPath }: SessionFileRequest,
  signal: AbortSignal,
): Promise<SessionFile> {
  if (!path) throw new Error('Invalid file path link');
  const previewKind = filePreviewKind(path);
  const streamed: SessionFile = { kind: 'streamed', previewKind };
  const machineId = machineIdForSession(sessionId);
  const onThisMachine = localPath !== null;
  const native = platformName() !== 'web';
  /** A phone shows its cached copy without the machine, which may not answer for a long time. */
  const hasCopy = async () =>
    native && !onThisMachine && (await lookupCachedFile(machineId, sessionId, path)).status === 'hit';
  // A preview that is opened by its URL may start before the machine's capabilities are known.
  if (machineId && !storage.getState().daemonInfoByMachine.has(machineId)) {
    if (await hasCopy()) return streamed;
    await withDeadline(fetchDaemonHello(machineId), HELLO_WAIT_MS).catch(() => {});
  }
  const supportsStream = sessionSupportsFileStream(sessionId);

  const isAway = !machineId || !storage.getState().daemonInfoByMachine.has(machineId);
  if (!onThisMachine && !supportsStream && isAway) {
    // A phone may still have a cached copy.
    if (native) return streamed;
    throw new MachineOfflineError(machineId ?? '', null);
  }
  if (previewKind === 'binary' || /[\\/]$/.test(path)) {
    if (await hasCopy()) return streamed;
    const { success, entries } = await sessionListDirectory(sessionId, path);
    if (success) return { kind: 'folder', entries };
  }
  if (!supportsStream && canShowInPlace(previewKind) && previewKind !== 'pdf') {
    const cached = await lookupCachedFile(machineId, sessionId, path);
    if (cached.status === 'hit') return streamed;
  }
  const local =
    localPath && canShowInPlace(previewKind) ? await localFileActions().localPreviewUrl(localPath) : null;
  const plan = planFileFetch({
    native,
    previewKind,
    supportsStream,
    onThisMachine,
    knownSize: local?.size ?? (supportsStream ? undefined : await sizeInFolder(sessionId, path)),
    localFileUrl: local !== null,
  });

  switch (plan.mode) {
    case 'local-url':
      return shownAt(previewKind, local?.url ?? '');
    case 'open-external':
      return { kind: 'external' };
    case 'stream':
      return streamed;
    case 'stream-web':
      return fetchImage(sessionId, path, signal);
    case 'stream-web-file':
      return fetchWhole(sessionId, path, maxBytesOf(previewKind), signal);
    case 'refuse':
      throw refusalFailure(plan.reason);
    case 'inline': {
      const isUnknown = previewKind === 'binary';
      if (isUnknown && !onThisMachine) {
        return fetchWhole(sessionId, path, UNKNOWN_KIND_MAX_BYTES, signal).catch((error) => {
          if (isTooLargeToPreview(error) || isTooLargeToDownload(error)) return { kind: 'binary' };
          throw error;
        });
      }
      const maxBytes = isUnknown ? UNKNOWN_KIND_MAX_BYTES : plan.maxBytes;
      const read = await sessionReadFile(sessionId, path, { maxBytes });
      if (read.success && read.content !== undefined) {
        const content = await contentOf(path, read.content);
        return isUnknown && content.kind === 'binary' ? { kind: 'external' } : content;
      }
      if (read.code !== 'too_large') throw refusalError(read.error || 'Failed to read file');
      const fallback = localTooLargeFallback({ onThisMachine, native, supportsStream });
      if (fallback === 'error') throw refusalFailure('too-large');
      return fallback === 'stream' ? streamed : { kind: 'external' };
    }
  }
}

/** Undefined if the machine doesn't report the size. */
async function sizeInFolder(sessionId: string, path: string): Promise<number | undefined> {
  const { dir, name } = splitParent(path);
  const { entries } = await sessionListDirectory(sessionId, dir);
  return entries.find((entry) => entry.name === name)?.size;
}

type Offer = { url: string; size?: number; mime?: string };

async function openRelay(sessionId: string, path: string): Promise<Offer> {
  const { success, url, size, mime, code, error } = await openSessionFileRelay(sessionId, path);
  if (success && url) return { url, size, mime };
  if (code === 'relay_unavailable' || code === 'busy')
    throw new PresentationFailure('files.streamUnavailable');
  if (code === 'too_large' || /\btoo large\b/i.test(error ?? '')) throw tooLargeFailure();
  throw refusalError(error || 'Failed to open file stream');
}

/** Resolves with null for an empty file, which the relay doesn't serve. */
async function fetchOffered<Fetched>(
  { sessionId, path, maxBytes }: { sessionId: string; path: string; maxBytes: number },
  fetch: (offer: Offer) => Promise<Fetched>,
): Promise<Fetched | null> {
  for (let openings = 1; ; openings += 1) {
    const offer = await openRelay(sessionId, path);
    if (offer.size === 0) return null;
    if (offer.size && offer.size > maxBytes) throw tooLargeFailure(offer.size);
    try {
      return await fetch(offer);
    } catch (error) {
      if (!(error instanceof RelayFileError)) throw error;
      if (error.trouble === 'too-large') throw tooLargeFailure(maxBytes + 1);
      // The file was written to since it was opened, which happens to logs all the time.
      if (openings === OPENINGS_MAX) throw new PresentationFailure('files.fileKeepsChanging');
    }
  }
}

async function fetchImage(sessionId: string, path: string, signal: AbortSignal): Promise<SessionFile> {
  const request = { sessionId, path, maxBytes: STREAM_WEB_IMAGE_MAX_BYTES };
  const uri = await fetchOffered(request, async ({ url, size, mime = mimeForLocalPath(path) }) => {
    const image = await fetchImageToBlobUrl({ url, mime: mime || undefined, expectedSize: size, signal });
    if (image.ok) return image.blobUrl;
    throw image.failure instanceof ImageRefusedError
      ? new PresentationFailure('files.cannotDisplayBinary')
      : image.failure;
  });
  if (uri === null) return contentOf(path, '');
  if (signal.aborted) revokeImageBlobUrl(uri);
  return { kind: 'image', uri };
}

async function fetchWhole(
  sessionId: string,
  path: string,
  maxBytes: number,
  signal: AbortSignal,
): Promise<SessionFile> {
  const base64 = await fetchOffered({ sessionId, path, maxBytes }, async ({ url, size }) => {
    const file = await fetchRelayFileToBase64({ url, expectedSize: size, maxBytes, signal });
    if (!file.ok) throw file.failure;
    return file.base64;
  }).catch((error) => {
    if (keepsChanging(error)) return readAtOnce(sessionId, path, maxBytes, error);
    throw error;
  });
  return contentOf(path, base64 ?? '');
}

/** The relay serves no file that has changed since it was offered. The machine itself reads it as it is at that moment. */
async function readAtOnce(
  sessionId: string,
  path: string,
  maxBytes: number,
  failure: unknown,
): Promise<string> {
  const { success, content, code } = await sessionReadFile(sessionId, path, { maxBytes });
  if (success && content !== undefined) return content;
  throw code === 'too_large' ? tooLargeFailure() : failure;
}

export async function contentOf(path: string, base64: string): Promise<SessionFile> {
  const kind = filePreviewKind(path);
  // An empty file shows as empty text, whatever its type.
  if (!base64) return { kind: 'text', text: '', base64 };
  switch (kind) {
    case 'text':
    case 'html':
    case 'binary': {
      const text = await fileText(decodeBase64(base64));
      if (text === null) return { kind: 'binary', base64 };
      return { kind: kind === 'html' ? 'html' : 'text', text, base64 };
    }
    case 'office':
      return { kind: 'native', file: await openOfficeFile(path, base64), base64 };
    case 'image':
      return { kind: 'image', uri: imageUri(path, base64), base64 };
    case 'pdf':
    case 'video':
    case 'audio':
      return { ...shownAt(kind, `data:${mimeForLocalPath(path)};base64,${base64}`), base64 };
  }
}

export function shownAt(kind: FilePreviewKind, uri: string): SessionFile {
  return kind === 'pdf' || kind === 'video' || kind === 'audio'
    ? { kind: 'native', file: { kind, uri } }
    : { kind: 'image', uri };
}

type RefusalReason = Extract<FileFetchPlan, { mode: 'refuse' }>['reason'];

function refusalFailure(reason: RefusalReason): PresentationFailure {
  switch (reason) {
    case 'old-daemon':
      return new PresentationFailure('files.fileStreamRequiresUpdate');
    case 'unsupported-web':
      return new PresentationFailure('files.fileStreamMediaUnsupported');
    case 'too-large':
      return new PresentationFailure('files.fileTooLargeInline');
  }
}

const FINAL_FAILURES = new Set<string>([
  'files.cannotDisplayBinary',
  'files.fileTooLargeToPreview',
  'files.fileTooLargeToDownload',
  'files.fileTooLargeInline',
  'files.fileStreamMediaUnsupported',
  'files.fileStreamRequiresUpdate',
]);

/** Whether another try may help. It can't for a file that this device is unable to show. */
export function mayLoadLater(failure: Error): boolean {
  return !(failure instanceof PresentationFailure && FINAL_FAILURES.has(failure.key));
}

/** `bytes`: how large it is at least, if that is known. */
function tooLargeFailure(bytes = 0): PresentationFailure {
  return bytes > RELAY_OFFICE_MAX_BYTES
    ? new PresentationFailure('files.fileTooLargeToDownload', { limitMb: RELAY_OFFICE_MAX_BYTES / 1_048_576 })
    : new PresentationFailure('files.fileTooLargeToPreview');
}

function keepsChanging(error: unknown): boolean {
  return error instanceof PresentationFailure && error.key === 'files.fileKeepsChanging';
}

function isTooLargeToPreview(error: unknown): boolean {
  return error instanceof PresentationFailure && error.key === 'files.fileTooLargeToPreview';
}

export function isTooLargeToDownload(error: unknown): boolean {
  return error instanceof PresentationFailure && error.key === 'files.fileTooLargeToDownload';
}
