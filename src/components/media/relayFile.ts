/** Reads a file that a machine offers through the relay: never more than a cap, and never waiting without end. */
import { encodeBase64 } from '@/encryption/base64';
import { createScopedAbort, raceWithSignal, withDeadline } from '@/net/abort';
import { type StreamingFetch, streamingFetch } from '@/platform/streamingFetch';
import { errorText } from '@/utils/errorText';

/**
 * 32 MiB. Nothing here applies it by itself: a caller has to pass its cap as maxBytes.
 */
export const RELAY_OFFICE_MAX_BYTES = 33_554_432;
/** For the head of the answer, and for each piece of its body. */
export const STREAM_READ_STALL_TIMEOUT_MS = 30_000;

export type RelayRead = {
  url: string;
  /** As the machine announced it. */
  expectedSize?: number;
  /**
   * A file of exactly this size is still accepted.
   */
  maxBytes: number;
  signal?: AbortSignal;
  fetchImpl?: StreamingFetch;
};

export type RelayReadResult =
  | { ok: true; base64: string; bytes: number }
  | { ok: false; error: string /** By the caller. */; aborted: boolean };

/** Never fails: what went wrong is in the result. */
export async function fetchRelayFileToBase64(read: RelayRead): Promise<RelayReadResult> {
  try {
    const bytes = await readWhole(read);
    return { ok: true, base64: encodeBase64(bytes), bytes: bytes.length };
  } catch (error) {
    // The caller's signal decides this, not the kind of error, so whatever was thrown counts as an
    // abort once the caller has aborted. A timeout alone does not.
    const aborted = read.signal?.aborted ?? false;
    return { ok: false, error: aborted ? 'aborted' : errorText(error), aborted };
  }
}

async function readWhole(read: RelayRead): Promise<Uint8Array> {
  const { expectedSize, maxBytes, signal } = read;
  if (expectedSize !== undefined) {
    // NaN has to be caught here, because it is never greater than the cap and would pass the next
    // check.
    if (!Number.isFinite(expectedSize) || expectedSize <= 0)
      throw new Error(`invalid expectedSize ${expectedSize}`);
    refuseAbove(maxBytes, expectedSize);
  }
  const { status, headers, body } = await requestHead(read);
  // The reader is taken before the status is checked, so that the catch below can cancel the body
  // of a refused answer too.
  const reader = body?.getReader();
  try {
    if (status !== 200 && status !== 206) throw new Error(`HTTP ${status}`);
    // This only saves a useless download. A missing header becomes 0 and an unreadable one NaN,
    // and both pass, so the bytes are counted again while reading.
    refuseAbove(maxBytes, Number(headers.get('content-length')));
    if (!reader) throw new Error('cannot bound a non-streaming response body');
    const bytes = await readBounded(reader, maxBytes, signal);
    if (bytes.length === 0) throw new Error('relay returned no data');
    // A body that ends early without an error is noticed only by this comparison, and only if the
    // size was announced.
    if (expectedSize !== undefined && bytes.length !== expectedSize) {
      throw new Error(`size mismatch: expected ${expectedSize}, got ${bytes.length}`);
    }
    return bytes;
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
    // The await matters: without it, the cleanup would run before the head has arrived. The range
    // covers the whole file, which is why the status 206 is accepted as well as 200.
    return await raceWithSignal(fetchImpl(url, { headers: { Range: 'bytes=0-' }, signal }), signal);
  } finally {
    cleanup();
  }
}

async function readBounded(
  reader: ReadableStreamDefaultReader<Uint8Array>,
  maxBytes: number,
  signal: AbortSignal | undefined,
): Promise<Uint8Array> {
  const pieces: { at: number; bytes: Uint8Array }[] = [];
  let length = 0;
  for (;;) {
    // Each piece gets a new deadline, so a large file may take far longer than 30 seconds as long
    // as data keeps coming.
    const reading = raceWithSignal(reader.read(), signal);
    const { done, value } = await withDeadline(
      reading,
      STREAM_READ_STALL_TIMEOUT_MS,
      'Relay file read stalled',
    );
    if (done) break;
    pieces.push({ at: length, bytes: value });
    length += value.length;
    // The check follows each piece, so at most one piece is held beyond the cap. With a cap of 10
    // and pieces of 4, the third makes 12 and ends the read.
    if (length > maxBytes) throw new Error(`file too large: exceeds the ${maxBytes} byte cap`);
  }
  // The pieces are joined once the length is known. Pieces of 3 and 2 bytes go to the positions 0
  // and 3 of an array of 5.
  const whole = new Uint8Array(length);
  for (const { at, bytes } of pieces) whole.set(bytes, at);
  return whole;
}

function refuseAbove(maxBytes: number, size: number): void {
  if (size > maxBytes) throw new Error(`file too large: ${size} bytes exceeds the ${maxBytes} byte cap`);
}
