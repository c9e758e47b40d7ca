import { afterEach, expect, it, vi } from 'vitest';
import { fetchRelayFileToBase64, type RelayRead, STREAM_READ_STALL_TIMEOUT_MS } from './relayFile';

afterEach(() => vi.useRealTimers());

/** The cap is 6 bytes. A body that `hangs` never ends. */
function read(pieces: string[], { status = 206, length = '', hangs = false, ...request }: Answer = {}) {
  const cancel = vi.fn();
  const body = new ReadableStream({
    start(stream) {
      for (const piece of pieces) stream.enqueue(new TextEncoder().encode(piece));
      if (!hangs) stream.close();
    },
    cancel,
  });
  const fetchImpl = async () => ({
    status,
    body,
    headers: new Headers(length ? { 'content-length': length } : {}),
  });
  return { cancel, result: fetchRelayFileToBase64({ url: 'relay', maxBytes: 6, fetchImpl, ...request }) };
}

type Answer = Partial<RelayRead> & { status?: number; length?: string; hangs?: boolean };

it('joins the pieces of a file that just fits', async () => {
  expect(await read(['ga', 'r', 'den'], { expectedSize: 6 }).result).toEqual({
    ok: true,
    base64: 'Z2FyZGVu',
    bytes: 6,
  });
});

it.each<[string[], Answer, string]>([
  [['a'], { expectedSize: 0 }, 'invalid expectedSize 0'],
  [['a'], { expectedSize: 7 }, 'file too large: 7 bytes exceeds the 6 byte cap'],
  [['a'], { length: '9' }, 'file too large: 9 bytes exceeds the 6 byte cap'],
  [['gard', 'ens'], { hangs: true }, 'file too large: exceeds the 6 byte cap'],
  [['a'], { status: 204 }, 'HTTP 204'],
  [[], {}, 'relay returned no data'],
  [['ab'], { expectedSize: 3 }, 'size mismatch: expected 3, got 2'],
])('refuses %j with %j', async (pieces, answer, error) => {
  expect(await read(pieces, answer).result).toMatchObject({ ok: false, error, aborted: false });
});

it.each([
  [false, 'Relay file read stalled timed out after 30000ms'],
  [true, 'aborted'],
])('lets go of a body that has stopped (aborted: %s)', async (aborted, error) => {
  vi.useFakeTimers();
  const caller = new AbortController();
  const { result, cancel } = read(['a'], { hangs: true, signal: caller.signal });
  await vi.advanceTimersByTimeAsync(aborted ? 1 : STREAM_READ_STALL_TIMEOUT_MS);
  if (aborted) caller.abort();
  expect(await result).toMatchObject({ ok: false, error, aborted });
  expect(cancel).toHaveBeenCalled();
});
