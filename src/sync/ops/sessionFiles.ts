/** The files with which a session works, the attachments of its messages, and the commands that look into its folder. */
import { z } from 'zod';
import { failureText } from '@/utils/errorText';
import { listOf, optionalNumber, optionalText } from '@/utils/lenient';
import { UnansweredChange } from '@/utils/rpcError';
import { onFileCacheScopeInvalidation, scopedCacheKey } from '../cache/fileCacheStore';
import type { AttachmentVariant } from '../files/attachmentResult';
import { coldSessionFileRead } from '../files/coldSessionFileRead';
import { createSessionFileStatCoalescer, type SessionFileStat } from '../files/sessionFileStatCoalescer';
import { FILE_STREAM_CAPABILITY, machineHasCapability } from '../socket/daemonCapabilities';
import {
  askMachine,
  askSession,
  foldFailure,
  type MachineAnswer,
  machineIdForSession,
  refusal,
  requireField,
} from './envelope';

/** The largest file that the app has streamed to it. */
const STREAM_MAX_BYTES = 52_428_800;

const flag = z.boolean().catch(false);

const FileReadSchema = z.looseObject({
  success: flag,
  /** The bytes in Base64. */
  content: optionalText,
  /** Where the bytes can be fetched, when `content` is missing. */
  uri: optionalText,
  mimeType: optionalText,
  size: optionalNumber,
  /** "too_large" for a file with more bytes than the request allows. */
  code: optionalText,
  error: optionalText,
});

const DirectorySchema = z.looseObject({
  success: flag,
  entries: listOf(
    z.looseObject({
      name: z.string(),
      size: optionalNumber,
      /** "directory" or "file". */
      type: optionalText,
    }),
  ),
  error: optionalText,
});

const FileStatSchema = z.object({
  success: flag,
  size: optionalNumber,
  mtimeMs: optionalNumber,
  mime: optionalText,
  error: optionalText,
});

const FileStreamSchema = z.looseObject({
  success: flag,
  /** Where the bytes can be fetched. */
  url: optionalText,
  size: optionalNumber,
  mime: optionalText,
  /** "relay_unavailable" and "busy" pass by themselves. */
  code: optionalText,
  error: optionalText,
});

const CommandSchema = z.looseObject({
  success: flag,
  stdout: z.string().catch(''),
  stderr: z.string().catch(''),
  exitCode: optionalNumber,
  error: optionalText,
});

export type FileRead = z.infer<typeof FileReadSchema>;
export type DirectoryListing = z.infer<typeof DirectorySchema>;
export type FileStream = z.infer<typeof FileStreamSchema>;
export type CommandResult = z.infer<typeof CommandSchema>;

const fileStats = createSessionFileStatCoalescer({
  scopeKey: (sessionId, path) => scopedCacheKey(machineIdForSession(sessionId), sessionId, path),
});

onFileCacheScopeInvalidation(() => fileStats.clear());

export async function sessionReadFile(
  sessionId: string,
  path: string,
  options: { maxBytes?: number } = {},
): Promise<FileRead> {
  const params = { path, maxBytes: options.maxBytes || undefined };
  const read = () => coldSessionFileRead(sessionId, 'readFile', 'session-read-file', params);
  return FileReadSchema.parse(await foldFailure(read, refusal));
}

export async function sessionListDirectory(sessionId: string, path: string): Promise<DirectoryListing> {
  const read = () => coldSessionFileRead(sessionId, 'listDirectory', 'session-list-directory', { path });
  return DirectorySchema.parse(await foldFailure(read, refusal));
}

export function sessionGetDirectoryTree(
  sessionId: string,
  path: string,
  maxDepth: number,
): Promise<MachineAnswer> {
  const params = { path, maxDepth };
  const read = () => coldSessionFileRead(sessionId, 'getDirectoryTree', 'session-get-directory-tree', params);
  return foldFailure(read, refusal);
}

export async function sessionReadAttachment(
  sessionId: string,
  messageId: string,
  objectId: string,
  variant: AttachmentVariant = 'full',
  maxBytes?: number,
): Promise<FileRead> {
  const params = { messageId, objectId, variant, maxBytes };
  const read = () => coldSessionFileRead(sessionId, 'readAttachment', 'session-read-attachment', params);
  return FileReadSchema.parse(await foldFailure(read, refusal));
}

/**
 * Every preview and attachment chip calls this, so requests for one file are shared and answers are cached for a
 * while.
 */
export function sessionFileStat(
  sessionId: string,
  path: string,
  /** `fresh` skips the cache. */
  options?: { fresh?: boolean },
): Promise<SessionFileStat> {
  const ask = async () => FileStatSchema.parse(await callForFile('session-file-stat', sessionId, path));
  return fileStats.run(sessionId, path, ask, options);
}

export async function sessionFileStreamOpen(sessionId: string, path: string): Promise<FileStream> {
  const machineId = machineIdForSession(sessionId);
  if (machineId && !machineHasCapability(machineId, 'session-file-stream-bounded-v1')) {
    return { success: false, error: 'Upgrade the source daemon for bounded mobile file streaming' };
  }
  const bounds = { maxBytes: STREAM_MAX_BYTES };
  return FileStreamSchema.parse(await callForFile('session-file-stream-open', sessionId, path, bounds));
}

export async function sessionAttachmentStreamOpen(
  sessionId: string,
  messageId: string,
  objectId: string,
  variant: AttachmentVariant,
): Promise<FileStream> {
  const method = 'session-attachment-stream-open';
  const params = { messageId, objectId, variant };
  const machineId = machineIdForSession(sessionId);
  const answer = await foldFailure(
    () =>
      machineId && machineHasCapability(machineId, 'session-attachment-stream-cold-v1')
        ? askMachine(machineId, method, { sessionId, ...params })
        : askSession(sessionId, method, params),
    refusal,
  );
  return FileStreamSchema.parse(answer);
}

export function sessionSupportsFileStream(sessionId: string): boolean {
  return machineHasCapability(machineIdForSession(sessionId), FILE_STREAM_CAPABILITY);
}

/** With the hash of the file as it was read, a file that has changed since is left alone. */
export function sessionWriteFile(
  sessionId: string,
  path: string,
  content: string,
  expectedHash?: string | null,
): Promise<MachineAnswer> {
  return foldFailure(() => askSession(sessionId, 'writeFile', { path, content, expectedHash }), refusal);
}

export async function sessionRipgrep(
  sessionId: string,
  args: readonly string[],
  cwd?: string,
): Promise<CommandResult> {
  return CommandSchema.parse(
    await foldFailure(() => askSession(sessionId, 'ripgrep', { args, cwd }), refusal),
  );
}

/** For commands that only read: a lost answer is then a failure like any other. */
export async function sessionBash(
  sessionId: string,
  request: { command: string; cwd?: string /** In ms. */; timeout?: number },
): Promise<CommandResult> {
  try {
    const answer = requireField(await askSession(sessionId, 'bash', request), 'exitCode', 'bash failed');
    return CommandSchema.parse(answer);
  } catch (failure) {
    const error = failureText(failure instanceof UnansweredChange ? failure.cause : failure);
    return { success: false, stdout: '', stderr: error, exitCode: -1, error };
  }
}

async function callForFile(
  method: string,
  sessionId: string,
  path: string,
  bounds?: { maxBytes: number },
): Promise<MachineAnswer> {
  const machineId = machineIdForSession(sessionId);
  if (!machineId) return refusal('Unknown machine for session');
  return foldFailure(() => askMachine(machineId, method, { sessionId, path, ...bounds }), refusal);
}
