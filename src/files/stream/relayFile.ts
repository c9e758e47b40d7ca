/** Reads files over HTTP, such as those that machines offer through the relay: never more than a cap, and never waiting without end. */
import { encodeBase64 } from '@/encryption/base64';
import { createScopedAbort, raceWithSignal, withDeadline } from '@/net/abort';
import { type StreamingFetch, streamingFetch } from '@/platform/streamingFetch';
import { asError, errorText } from '@/utils/errorText';
import { joinBytes } from '@/utils/joinBytes';

/** Size limit for texts and web pages. */
export const RELAY_TEXT_MAX_BYTES = 6_291_456;
/** Size limit for everything else. */
export const RELAY_OFFICE_MAX_BYTES = 33_554_432;
/** Timeout for the head of the response, and for each piece of its body. */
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

export type RelayReadResult = { ok: true; base64: string; bytes: number } | FailedRead;

export type FailedRead = {
  ok: false;
  error: string;
  /** Whether the caller aborted the read. */
  aborted: boolean;
  /** The same failure as an error, to be thrown. */
  failure: Error;
};

/**
 * The file itself can't be read: it is too large, or has changed since its address was made, which is no longer valid.
 */
export class RelayFileError extends Error {
  constructor(
    readonly trouble: 'changed' | 'too-large',
    message: string,
  ) {
    super(message);
  }
}

/** Never rejects: an error is part of the result. */
export async function fetchRelayFileToBase64(read: RelayRead): Promise<RelayReadResult> {
  try {
    const text = joinedBase64();
    const { bytes } = await readPieces(read, text.add);
    return { ok: true, base64: text.end(), bytes };
  } catch (error) {
    return failedRead(error, read.signal);
  }
}

export function failedRead(error: unknown, signal: AbortSignal | undefined): FailedRead {
  const aborted = signal?.aborted ?? false;
  const failure = aborted ? new Error('aborted') : asError(error);
  return { ok: false, error: errorText(failure), aborted, failure };
}

export async function readHttpPreview(
  url: string,
  maxBytes: number,
  signal?: AbortSignal,
): Promise<Uint8Array<ArrayBuffer>> {
  return joinBytes(await readHttpPieces(url, maxBytes, signal));
}

/** For callers that don't need a large file joined in memory. */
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

/** Resolves to the number of bytes that were read, and their type as the server names it. */
export async function readPieces(
  read: RelayRead,
  take: (piece: Uint8Array<ArrayBuffer>) => void,
  { noun, stalled }: ReadSubject = FILE,
): Promise<{ bytes: number; mime: string | null }> {
  const { expectedSize, maxBytes, signal } = read;
  const tooLarge = (reason: string) => new RelayFileError('too-large', `${noun} too large: ${reason}`);
  const refuseAbove = (size: number) => {
    if (size > maxBytes) throw tooLarge(`${size} bytes exceeds the ${maxBytes} byte cap`);
  };
  if (expectedSize !== undefined) {
    if (!Number.isFinite(expectedSize) || expectedSize <= 0)
      throw new Error(`invalid expectedSize ${expectedSize}`);
    refuseAbove(expectedSize);
  }
  const { status, headers, body } = await requestHead(read);
  const reader = body?.getReader();
  try {
    if (status === 412) throw new RelayFileError('changed', 'HTTP 412');
    if (status !== 200 && status !== 206) throw new Error(`HTTP ${status}`);
    refuseAbove(Number(headers.get('content-length')));
    if (!reader) throw tooLarge('cannot bound a non-streaming response body');
    let length = 0;
    for (;;) {
      const { done, value } = await withDeadline(
        raceWithSignal(reader.read(), signal),
        STREAM_READ_STALL_TIMEOUT_MS,
        stalled,
      );
      if (done) break;
      length += value.length;
      if (length > maxBytes) throw tooLarge(`exceeds the ${maxBytes} byte cap`);
      take(value);
    }
    if (length === 0) throw new Error('relay returned no data');
    if (expectedSize !== undefined && length !== expectedSize) {
      throw new RelayFileError('changed', `size mismatch: expected ${expectedSize}, got ${length}`);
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

/** Encodes piece by piece while the file arrives, since encoding a large file at once would block the screen. */
function joinedBase64() {
  const texts: string[] = [];
  /** Up to two bytes that wait for the next piece, since Base64 encodes three bytes at a time. */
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
