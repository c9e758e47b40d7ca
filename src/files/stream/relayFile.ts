/** Reads files over HTTP, such as those that machines offer through the relay: never more than a cap, and never waiting without end. */
import { encodeBase64 } from '@/encryption/base64';
import { createScopedAbort, raceWithSignal, withDeadline } from '@/net/abort';
import { type StreamingFetch, streamingFetch } from '@/platform/streamingFetch';
import { errorText } from '@/utils/errorText';
import { joinBytes } from '@/utils/joinBytes';

/** For texts and web pages. */
export const RELAY_TEXT_MAX_BYTES = 6_291_456;
/** For everything else. */
export const RELAY_OFFICE_MAX_BYTES = 33_554_432;
/** For the head of the answer, and for each piece of its body. */
export const STREAM_READ_STALL_TIMEOUT_MS = 30_000;

export type RelayRead = {
  url: string;
  /** As the machine announced it. */
  expectedSize?: number;
  maxBytes: number;
  signal?: AbortSignal;
  fetchImpl?: StreamingFetch;
};

/** How failures name what was read. */
export type ReadSubject = { noun: string; stalled: string };

const FILE: ReadSubject = { noun: 'file', stalled: 'Relay file read stalled' };

export type RelayReadResult =
  | { ok: true; base64: string; bytes: number }
  | { ok: false; error: string /** By the caller. */; aborted: boolean };

/** What a failed read says of the file itself: "changed" while it was read, so that its address is of no use any more. */
export function relayFileTrouble(error: string): 'changed' | 'too-large' | null {
  if (/^(?:HTTP 412$|size mismatch: )/.test(error)) return 'changed';
  return /^\w+ too large: /.test(error) ? 'too-large' : null;
}

/** Never fails: what went wrong is in the result. */
export async function fetchRelayFileToBase64(read: RelayRead): Promise<RelayReadResult> {
  try {
    const text = joinedBase64();
    const { bytes } = await readPieces(read, text.add);
    return { ok: true, base64: text.end(), bytes };
  } catch (error) {
    const aborted = read.signal?.aborted ?? false;
    return { ok: false, error: aborted ? 'aborted' : errorText(error), aborted };
  }
}

export async function readHttpPreview(
  url: string,
  maxBytes: number,
  signal?: AbortSignal,
): Promise<Uint8Array<ArrayBuffer>> {
  return joinBytes(await readHttpPieces(url, maxBytes, signal));
}

/** For who can use a large file without having it joined in memory. */
export async function readHttpPieces(
  url: string,
  maxBytes: number,
  signal?: AbortSignal,
): Promise<Uint8Array<ArrayBuffer>[]> {
  if (!/^https?:\/\//i.test(url)) throw new Error('Unsupported file URL');
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  await readPieces({ url, maxBytes, signal }, (piece) => pieces.push(piece));
  return pieces;
}

/** Gives the number of bytes that were taken, and their type as the server names it. */
export async function readPieces(
  read: RelayRead,
  take: (piece: Uint8Array<ArrayBuffer>) => void,
  { noun, stalled }: ReadSubject = FILE,
): Promise<{ bytes: number; mime: string | null }> {
  const { expectedSize, maxBytes, signal } = read;
  const refuseAbove = (size: number) => {
    if (size > maxBytes) throw new Error(`${noun} too large: ${size} bytes exceeds the ${maxBytes} byte cap`);
  };
  if (expectedSize !== undefined) {
    if (!Number.isFinite(expectedSize) || expectedSize <= 0)
      throw new Error(`invalid expectedSize ${expectedSize}`);
    refuseAbove(expectedSize);
  }
  const { status, headers, body } = await requestHead(read);
  const reader = body?.getReader();
  try {
    if (status !== 200 && status !== 206) throw new Error(`HTTP ${status}`);
    refuseAbove(Number(headers.get('content-length')));
    if (!reader) throw new Error(`${noun} too large: cannot bound a non-streaming response body`);
    let length = 0;
    for (;;) {
      const { done, value } = await withDeadline(
        raceWithSignal(reader.read(), signal),
        STREAM_READ_STALL_TIMEOUT_MS,
        stalled,
      );
      if (done) break;
      length += value.length;
      if (length > maxBytes) throw new Error(`${noun} too large: exceeds the ${maxBytes} byte cap`);
      take(value);
    }
    if (length === 0) throw new Error('relay returned no data');
    if (expectedSize !== undefined && length !== expectedSize) {
      throw new Error(`size mismatch: expected ${expectedSize}, got ${length}`);
    }
    return { bytes: length, mime: headers.get('content-type') };
  } catch (error) {
    // A body that has broken off can't be cancelled, and need not be.
    reader?.cancel().catch(() => {});
    throw error;
  }
}

async function requestHead({ url, signal: callerSignal, fetchImpl = streamingFetch }: RelayRead) {
  if (callerSignal?.aborted) throw new Error('aborted');
  const { signal, cleanup } = createScopedAbort(callerSignal, STREAM_READ_STALL_TIMEOUT_MS);
  try {
    return await raceWithSignal(fetchImpl(url, { headers: { Range: 'bytes=0-' }, signal }), signal);
  } finally {
    cleanup();
  }
}

/** Encodes piece by piece while the file arrives: doing all of a large one at its end would block the screen. */
function joinedBase64() {
  const texts: string[] = [];
  /** Less than three bytes, which make no text by themselves. */
  let rest = new Uint8Array();
  return {
    add(piece: Uint8Array) {
      const bytes = joinBytes([rest, piece]);
      const end = bytes.length - (bytes.length % 3);
      texts.push(encodeBase64(bytes.subarray(0, end)));
      rest = bytes.slice(end);
    },
    end: () => texts.concat(encodeBase64(rest)).join(''),
  };
}
