/** Downloads a file of a session from this computer's own daemon, or else through the relay. */

import { fetchRelayFileToBase64, RELAY_OFFICE_MAX_BYTES } from '@/files/stream/relayFile';
import { resolveSessionTransport } from '@/sync/daemonTransport';
import { openSessionFileRelay, type RelayRouteNote } from '@/sync/files/fileRelay';
import { sessionReadFile, sessionSupportsFileStream } from '@/sync/ops/sessionFiles';
import { refusalError } from '@/utils/rpcError';

export type SessionFileDownload = {
  signal?: AbortSignal;
  /** Returns false once the caller doesn't need the file any more. */
  ownsRequest?: () => boolean;
  /** This computer's own daemon refuses larger files. */
  inlineMaxBytes?: number;
};

/** Returns the bytes in Base64. */
export async function downloadSessionFileBytes(
  sessionId: string,
  path: string,
  { signal, ownsRequest, inlineMaxBytes }: SessionFileDownload = {},
): Promise<string> {
  const stillWanted = <T>(result: T): T => {
    if (signal?.aborted || ownsRequest?.() === false) throw new Error('File download cancelled');
    return result;
  };

  const route = stillWanted(await resolveSessionTransport(sessionId, 'bytes'));
  if (route.kind === 'unreachable') throw new Error(route.reason);
  const note: RelayRouteNote = { route };
  if (route.kind === 'local-ipc') {
    const read = stillWanted(await sessionReadFile(sessionId, path, { maxBytes: inlineMaxBytes }));
    const { success, content, error } = read;
    if (success && content !== undefined) return content;
    if (route.confirmed) throw refusalError(error || 'Unable to read file');
    note.fallback = { reason: `local IPC readFile failed (${route.reason})`, error };
  }

  const { url, size } = stillWanted(await openStream(sessionId, path, note));
  const file = stillWanted(
    await fetchRelayFileToBase64({ url, expectedSize: size, maxBytes: RELAY_OFFICE_MAX_BYTES, signal }),
  );
  if (!file.ok) throw file.failure;
  return file.base64;
}

/** Returns the address at which the relay streams the file, which works once. */
export async function sessionDownloadUrl(
  sessionId: string,
  path: string,
  signal?: AbortSignal,
): Promise<string> {
  const assertWanted = () => {
    if (signal?.aborted) throw new Error('File download cancelled');
  };
  assertWanted();
  const { url } = await openStream(sessionId, path);
  assertWanted();
  return url;
}

async function openStream(sessionId: string, path: string, note?: RelayRouteNote) {
  if (!sessionSupportsFileStream(sessionId)) throw new Error('Remote file streaming unavailable');
  const { success, url, size, error } = await openSessionFileRelay(sessionId, path, note);
  if (!success || !url) throw refusalError(error || 'Unable to open file stream');
  return { url, size };
}
