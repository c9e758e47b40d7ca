/** Answers a player's HTTP request with the bytes of a stream. */
import {
  appendProxyResponse,
  beginProxyResponse,
  canStreamProxyResponse,
  endProxyResponse,
  type ProxyRequest,
  respondProxy,
} from '@/platform/fileStreamProxy';
import { chunkIndices, chunkRangeAt, parseRangeHeader } from '@/sync/cache/byteRanges';
import { FILE_CACHE_CHUNK_BYTES } from '@/sync/cache/fileCache';
import type { MediaStream } from './mediaStream';

const NO_BYTES = new Uint8Array();
const TEXT = { 'content-type': 'text/plain' };

/** Answers with 404 when the stream is missing or has ended. Never rejects. */
export async function answerProxyRequest(
  request: ProxyRequest,
  stream: MediaStream | undefined,
): Promise<void> {
  const { uuid } = request;
  try {
    if (!stream || stream.isStale()) await respondProxy(uuid, 404, 'Not Found', TEXT, NO_BYTES);
    else await answer(request, stream);
  } catch {
    // Tells the player that the file can't be loaded. If that fails too, the player has gone.
    await respondProxy(uuid, 500, 'Internal Server Error', TEXT, NO_BYTES).catch(() => {});
  }
}

async function answer({ uuid, method, headers }: ProxyRequest, stream: MediaStream): Promise<void> {
  const { size, mime } = stream.stat;
  const ofFile = { 'accept-ranges': 'bytes', 'content-type': mime };
  if (method === 'HEAD') {
    const all = { ...ofFile, 'content-length': String(size), connection: 'close' };
    return respondProxy(uuid, 200, 'OK', all, NO_BYTES);
  }

  const [, range] = Object.entries(headers).find(([name]) => name.toLowerCase() === 'range') ?? [];
  const requested = parseRangeHeader(range, size);
  if (requested.kind === 'unsatisfiable') {
    const none = { 'content-range': `bytes */${size}`, 'content-length': '0' };
    return respondProxy(uuid, 416, 'Range Not Satisfiable', none, NO_BYTES);
  }
  // No range can name the bytes of an empty file.
  if (size === 0) return respondProxy(uuid, 200, 'OK', { ...ofFile, 'content-length': '0' }, NO_BYTES);

  const [start, end] = requested.kind === 'range' ? [requested.start, requested.end] : [0, size - 1];
  const partial = {
    ...ofFile,
    'content-range': `bytes ${start}-${end}/${size}`,
    'content-length': String(end - start + 1),
  };
  if (!canStreamProxyResponse()) {
    const bytes = await stream.read(start, end);
    return bytes
      ? respondProxy(uuid, 206, 'Partial Content', partial, bytes)
      : respondProxy(uuid, 404, 'Not Found', TEXT, NO_BYTES);
  }

  let isBegun = false;
  for (const number of chunkIndices(start, end, FILE_CACHE_CHUNK_BYTES)) {
    const [from, to] = chunkRangeAt(number, size, FILE_CACHE_CHUNK_BYTES);
    const bytes = await stream.read(Math.max(from, start), Math.min(to, end));
    if (!bytes) break;
    // Begin only once there is something to send: a player takes a broken response for a bad connection, and retries
    // without end.
    if (!isBegun) await beginProxyResponse(uuid, 206, 'Partial Content', partial);
    isBegun = true;
    await appendProxyResponse(uuid, bytes);
  }
  if (isBegun) await endProxyResponse(uuid);
  else await respondProxy(uuid, 404, 'Not Found', TEXT, NO_BYTES);
}
