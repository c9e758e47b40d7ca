/** Fetches a file of a session from the daemon beside the app, or else through the relay. */
import { logTransportFallback, resolveSessionTransport } from '@/sync/daemonTransport';
import { sessionFileStreamOpen, sessionReadFile, sessionSupportsFileStream } from '@/sync/ops/sessionFiles';
import { fetchRelayFileToBase64, RELAY_OFFICE_MAX_BYTES } from './relayFile';

/** Gives the bytes in Base64. */
export async function downloadSessionFileBytes(
  sessionId: string,
  path: string,
  { signal }: { signal?: AbortSignal } = {},
): Promise<string> {
  const stillWanted = <T>(result: T): T => {
    if (signal?.aborted) throw new Error('File download cancelled');
    return result;
  };

  const route = stillWanted(await resolveSessionTransport(sessionId, 'bytes'));
  if (route.kind === 'unreachable') throw new Error(route.reason);
  if (route.kind === 'local-ipc') {
    const { success, content, error } = stillWanted(await sessionReadFile(sessionId, path));
    if (success && content !== undefined) return content;
    if (route.confirmed) throw new Error(error || 'Unable to read file');
    logTransportFallback(
      'session file',
      'remote-relay',
      `local IPC readFile failed (${route.reason})`,
      error,
    );
  }

  if (!sessionSupportsFileStream(sessionId)) throw new Error('Remote file streaming unavailable');
  const { success, url, size, error } = stillWanted(await sessionFileStreamOpen(sessionId, path));
  if (!success || !url) throw new Error(error || 'Unable to open file stream');
  const read = stillWanted(
    await fetchRelayFileToBase64({ url, expectedSize: size, maxBytes: RELAY_OFFICE_MAX_BYTES, signal }),
  );
  if (!read.ok) throw new Error(read.error || 'Unable to download file');
  return read.base64;
}
