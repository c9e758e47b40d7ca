/** Gets a file of a conversation's machine, by the way that its kind, its size and this device allow. */
import { decodeBase64 } from '@/encryption/base64';
import { withDeadline } from '@/net/abort';
import { localFileActions } from '@/platform/localFileActions';
import { platformName } from '@/platform/runningApp';
import { lookupCachedFile } from '@/sync/cache/fileCache';
import { openSessionFileRelay } from '@/sync/files/fileRelay';
import { machineIdForSession } from '@/sync/ops/envelope';
import {
  sessionBash,
  sessionListDirectory,
  sessionReadFile,
  sessionSupportsFileStream,
} from '@/sync/ops/sessionFiles';
import { fetchDaemonHello } from '@/sync/socket/daemonHello';
import { MachineOfflineError } from '@/sync/socket/machineOffline';
import { storage } from '@/sync/store/storage';
import { PresentationFailure } from '@/text/presentationFailure';
import { previewKindForPath } from '@/utils/filePreview';
import { fetchImageToBlobUrl, revokeImageBlobUrl } from '@/utils/fileStream/fetchImageToBlobUrl';
import { splitParent } from '@/utils/fileStream/localFilePath';
import {
  canShowInPlace,
  type FileFetchPlan,
  type FilePreviewKind,
  localTooLargeFallback,
  maxBytesOf,
  planFileFetch,
} from '@/utils/fileStream/planFileFetch';
import { fetchRelayFileToBase64 } from '@/utils/fileStream/relayFile';
import { mimeForLocalPath } from '@/utils/mimeForLocalPath';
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

export type SessionFileContent =
  | { kind: 'text' | 'html'; text: string }
  /** An address that begins with "blob:" is to be released. */
  | { kind: 'image'; uri: string }
  | { kind: 'native'; file: NativeFile }
  /** Nothing here can show it. */
  | { kind: 'binary' }
  /** Another application of this device may show it. */
  | { kind: 'external' }
  /** A phone's file cache brings it. */
  | { kind: 'streamed'; previewKind: FilePreviewKind };

/** With the whole file in Base64, where it was read whole. */
export type SessionFile = SessionFileContent & { base64?: string };

const DIFF_TIMEOUT_MS = 5_000;
/** Without a connection, the question alone would be asked for more than a minute. */
const HELLO_WAIT_MS = 10_000;
/** The shell of Windows knows no single quotes: with these, a file's name could run a command. */
const WINDOWS_SHELL_CHARACTERS = /[&|<>^%!"\r\n]/;
const CONTROL_BYTES_MAX_SHARE = 0.1;
const UNREADABLE_CHARACTERS_MAX_SHARE = 0.02;
const LINE_CONTROLS = new Set([9, 10, 13]);

function filePreviewKind(path: string): FilePreviewKind {
  const kind = previewKindForPath(path);
  return kind === 'web' ? 'html' : kind;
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
  // A preview that is opened by its address comes before the machine has said what it can do.
  if (machineId && !storage.getState().daemonInfoByMachine.has(machineId)) {
    // The copy that a phone holds needs no machine, and none may answer for a long time.
    const copy = native && !onThisMachine && (await lookupCachedFile(machineId, sessionId, path));
    if (copy && copy.status === 'hit') return streamed;
    await withDeadline(fetchDaemonHello(machineId), HELLO_WAIT_MS).catch(() => {});
  }
  const supportsStream = sessionSupportsFileStream(sessionId);

  const isAway = !machineId || !storage.getState().daemonInfoByMachine.has(machineId);
  if (!onThisMachine && !supportsStream && isAway) {
    // A phone may still hold a copy.
    if (native) return streamed;
    throw new MachineOfflineError(machineId ?? '', null);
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
      return contentOf(path, await fetchWhole(sessionId, path, signal));
    case 'refuse':
      throw refusalFailure(plan.reason);
    case 'inline': {
      if (previewKind === 'binary') return { kind: onThisMachine ? 'external' : 'binary' };
      const read = await sessionReadFile(sessionId, path, { maxBytes: plan.maxBytes });
      if (read.success && read.content !== undefined) return contentOf(path, read.content);
      if (read.code !== 'too_large') throw new Error(read.error || 'Failed to read file');
      const fallback = localTooLargeFallback({ onThisMachine, native, supportsStream });
      if (fallback === 'error') throw refusalFailure('too-large');
      return fallback === 'stream' ? streamed : { kind: 'external' };
    }
  }
}

/**
 * What has changed in a text since it was last staged; null for nothing. Not for files that a phone streams: they have a
 * view of their own.
 */
export async function loadFileDiff({
  sessionId,
  path,
  localPath,
}: SessionFileRequest): Promise<string | null> {
  const { path: cwd, os } = storage.getState().sessions.get(sessionId)?.metadata ?? {};
  const isStreamed = localPath === null && platformName() !== 'web';
  if (!cwd || !path || isStreamed || filePreviewKind(path) !== 'text') return null;
  if (os === 'win32' && WINDOWS_SHELL_CHARACTERS.test(path)) return null;
  const command = `git diff --no-ext-diff -- ${shellQuoted(path)}`;
  const { success, stdout } = await sessionBash(sessionId, { command, cwd, timeout: DIFF_TIMEOUT_MS });
  return success && stdout.trim() ? stdout : null;
}

/** One word for a POSIX shell, whatever the file is called. */
function shellQuoted(text: string): string {
  return `'${text.replaceAll("'", `'\\''`)}'`;
}

/** Undefined when the machine doesn't tell. */
async function sizeInFolder(sessionId: string, path: string): Promise<number | undefined> {
  const { dir, name } = splitParent(path);
  const { entries } = await sessionListDirectory(sessionId, dir);
  return entries.find((entry) => entry.name === name)?.size;
}

async function openRelay(sessionId: string, path: string) {
  const { success, url, size, mime, error } = await openSessionFileRelay(sessionId, path);
  if (!success || !url) throw new Error(error || 'Failed to open file stream');
  return { url, size, mime };
}

async function fetchImage(sessionId: string, path: string, signal: AbortSignal): Promise<SessionFile> {
  const { url, size, mime } = await openRelay(sessionId, path);
  const type = mime ?? mimeForLocalPath(path);
  const image = await fetchImageToBlobUrl({ url, mime: type || undefined, expectedSize: size, signal });
  if (!image.ok) throw new Error(image.error);
  if (signal.aborted) revokeImageBlobUrl(image.blobUrl);
  return { kind: 'image', uri: image.blobUrl };
}

async function fetchWhole(sessionId: string, path: string, signal: AbortSignal): Promise<string> {
  const { url, size } = await openRelay(sessionId, path);
  // The relay has no answer for a file without bytes.
  if (size === 0) return '';
  const maxBytes = maxBytesOf(filePreviewKind(path));
  const file = await fetchRelayFileToBase64({ url, expectedSize: size, maxBytes, signal });
  if (!file.ok) throw new Error(file.error);
  return file.base64;
}

export async function contentOf(path: string, base64: string): Promise<SessionFile> {
  const kind = filePreviewKind(path);
  switch (kind) {
    case 'text':
    case 'html': {
      const bytes = decodeBase64(base64);
      const text = new TextDecoder().decode(bytes);
      return looksBinary(bytes, text) ? { kind: 'binary', base64 } : { kind, text, base64 };
    }
    case 'office':
      return { kind: 'native', file: await openOfficeFile(path, base64), base64 };
    case 'image':
      return { kind: 'image', uri: imageUri(path, base64), base64 };
    case 'binary':
      return { kind: 'binary', base64 };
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

export function looksBinary(bytes: Uint8Array, text: string): boolean {
  if (bytes.length === 0) return false;
  if (bytes.includes(0)) return true;
  const controls = bytes.reduce((count, byte) => count + Number(byte < 32 && !LINE_CONTROLS.has(byte)), 0);
  const unreadable = text.split('\ufffd').length - 1;
  return (
    controls > bytes.length * CONTROL_BYTES_MAX_SHARE ||
    unreadable > text.length * UNREADABLE_CHARACTERS_MAX_SHARE
  );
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
