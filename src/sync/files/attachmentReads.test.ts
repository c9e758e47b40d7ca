/*
 * Drives `readAttachmentCoalesced` through its real queue, time limits, relay download and file
 * cache, and replaces only the two daemon calls and `fetch`. Each test picks where the app runs
 * and what those three answer, then looks at the result and at how often each was called. Timers
 * are faked, so the limits of 20 and 45 seconds pass at once and a pending read moves on only when
 * a test lets it. The queue, the shared reads and the cache are module state, so each test starts
 * from a fresh cache and scope.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { __resetFileCacheMemo, cacheDir, configureFileCacheScope } from '../cache/fileCacheStore';
import { installDaemonTransportHost } from '../daemonTransport';
import { sessionAttachmentStreamOpen, sessionReadAttachment } from '../ops/sessionFiles';
import {
  type AttachmentReadResult,
  INLINE_THUMBNAIL_MAX_BYTES,
  isRetriableAttachmentFailure,
  notifyAttachmentTransportRecovered,
  onAttachmentTransportRecovered,
  readAttachmentCoalesced,
} from './attachmentReads';

// The relay code imports the same module, so this one mock serves both the inline read and the
// opening of a stream.
vi.mock('../ops/sessionFiles');

const INLINE = { success: true, content: 'aGk=', mimeType: 'image/png' };
/**
 * The size equals the length of the body "hi" that the stubbed `fetch` returns.
 */
const STREAM = { success: true, url: 'https://relay.example/1', size: 2, mime: 'image/png' };

const readInline = vi.mocked(sessionReadAttachment);
const openRelay = vi.mocked(sessionAttachmentStreamOpen);
const relay = vi.fn<typeof fetch>();

/** The session's machine is "m"; this device is "m" too where it has a daemon. */
const beAt = (place: 'the machine' | 'another device') =>
  installDaemonTransportHost({
    hasLocalDaemon: () => place === 'the machine',
    localMachineId: async () => 'm',
    sessionMachineId: () => 'm',
    probeLocalSession: async () => 'unknown',
  });

/**
 * The space in the message id makes the encoding of the cache path matter: it becomes
 * `attachment/m%201/o/full`.
 */
const read = (
  variant: 'thumb' | 'full',
  { objectId = 'o', signal }: { objectId?: string; signal?: AbortSignal } = {},
) => readAttachmentCoalesced('s', 'm 1', objectId, variant, signal);
/**
 * Advancing by nothing still runs the pending promise callbacks, which brings a read as far as its
 * next unanswered call.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
/**
 * A call answered with this can only be ended from outside, by a time limit or an abort.
 */
const never = () => new Promise<never>(() => {});

beforeEach(async () => {
  vi.useFakeTimers();
  __resetFileCacheMemo();
  // A file left by an earlier test would be served from the cache, and the counts of downloads
  // would be wrong.
  await cacheDir().delete();
  configureFileCacheScope('https://one.example', 'ada');
  beAt('another device');
  readInline.mockReset().mockResolvedValue(INLINE);
  openRelay.mockReset().mockResolvedValue(STREAM);
  // A new response for each call, since a body can be read only once.
  relay.mockReset().mockImplementation(async () => new Response('hi'));
  vi.stubGlobal('fetch', relay);
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('on its own machine an attachment is read directly, whatever its size', async () => {
  beAt('the machine');
  expect(await read('thumb')).toEqual(INLINE);
  expect(readInline).toHaveBeenCalledWith('s', 'm 1', 'o', 'thumb', undefined);
  // The failure has no text of its own, so the default one is filled in. Beside the daemon a
  // failed read is final and never turns to the relay.
  readInline.mockResolvedValue({ success: false, code: 'gone' });
  expect(await read('full')).toEqual({ success: false, code: 'gone', error: 'attachment unavailable' });
  expect(openRelay).not.toHaveBeenCalled();
});

test('elsewhere a small thumbnail comes inline, and the rest is downloaded once', async () => {
  expect(await read('thumb')).toEqual(INLINE);
  expect(readInline).toHaveBeenCalledWith('s', 'm 1', 'o', 'thumb', INLINE_THUMBNAIL_MAX_BYTES);

  // Any inline failure sends a thumbnail on to the relay, whatever its code.
  readInline.mockResolvedValue({ success: false, code: 'too_large' });
  const downloaded = { success: true, uri: expect.stringMatching(/^blob:/), mimeType: 'image/png', size: 2 };
  expect(await read('thumb')).toEqual(downloaded);
  // The daemon is asked inline again, but the bytes then come from the cache. The full variant has
  // a cache path of its own and therefore costs a second download.
  expect(await read('thumb')).toEqual(downloaded);
  expect(relay).toHaveBeenCalledTimes(1);
  expect(await read('full')).toEqual(downloaded);
  expect(relay).toHaveBeenCalledTimes(2);
});

test('nothing too large, empty or refused is downloaded', async () => {
  // 6,000,000 is above the limit of 5,242,880 bytes. The first two answers carry no error and get
  // the default text; the third keeps its own.
  const answers = [
    { ...STREAM, size: 6_000_000 },
    { ...STREAM, size: 0 },
    { success: false, error: 'asleep' },
  ];
  const errors: unknown[] = [];
  for (const answer of answers) {
    openRelay.mockResolvedValueOnce(answer);
    errors.push((await read('full')).error);
  }
  expect(errors).toEqual(['attachment stream unavailable', 'attachment stream unavailable', 'asleep']);
  expect(relay).not.toHaveBeenCalled();
});

test('four thumbnails are read at a time, and time runs out only for those', async () => {
  readInline.mockImplementation(never);
  const results: AttachmentReadResult[] = [];
  for (let number = 0; number < 10; number++) {
    // Object ids differ because equal reads without a signal would be merged into one and never
    // fill the queue.
    void read('thumb', { objectId: `o${number}` }).then((result) => results.push(result));
  }
  await settle();
  expect(readInline).toHaveBeenCalledTimes(4);
  await vi.advanceTimersByTimeAsync(19_999);
  expect(results).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(results).toHaveLength(4);
  expect(results.every(isRetriableAttachmentFailure)).toBe(true);
  // The four that timed out handed their places on, so reads five to eight have started and two
  // still wait.
  expect(readInline).toHaveBeenCalledTimes(8);

  // This reaches only calls made from now on. Reads five to eight still hang and time out at 40
  // seconds; the last two then get their turn and succeed.
  readInline.mockResolvedValue(INLINE);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(results).toHaveLength(10);
  expect(results.filter(({ success }) => success)).toEqual([INLINE, INLINE]);
});

test('a read that nobody can abort is shared; one with a signal is not, and ends with it', async () => {
  openRelay.mockImplementation(never);
  expect(read('full')).toBe(read('full'));
  const abort = new AbortController();
  const signalled = read('full', { signal: abort.signal });
  await settle();
  // One call for the shared pair and one for the read with a signal.
  expect(openRelay).toHaveBeenCalledTimes(2);
  abort.abort();
  expect(await signalled).toEqual({ success: false, error: 'aborted' });

  // An already aborted signal ends the read before anything is asked, so the count stays at two.
  expect(await read('full', { signal: abort.signal })).toEqual({ success: false, error: 'aborted' });
  expect(openRelay).toHaveBeenCalledTimes(2);
  // Brings the shared read to its limit, so that it ends within this test.
  await vi.advanceTimersByTimeAsync(45_000);
});

test('a view that joined the download of another one goes on when that one is closed', async () => {
  // Only the first download hangs; the retry gets the normal response.
  relay.mockImplementationOnce(never);
  const closed = new AbortController();
  const first = read('full', { signal: closed.signal });
  const second = read('full', { signal: new AbortController().signal });
  await settle();
  // Both reads have signals and so are not merged, yet the cache joins their downloads into one.
  // Closing the first view aborts that download for both, and the second view then starts it
  // again.
  expect(relay).toHaveBeenCalledTimes(1);
  closed.abort();
  expect(await first).toEqual({ success: false, error: 'aborted' });
  expect(await second).toMatchObject({ success: true, size: 2 });
});

test('with another account, the downloads of the former one stop', async () => {
  relay.mockImplementation(never);
  const former = read('full');
  await settle();
  expect(relay).toHaveBeenCalledTimes(1);
  // The read has no signal and no time passes, so only the change of scope can end it.
  configureFileCacheScope('https://one.example', 'bob');
  expect(await former).toEqual({ success: false, error: 'aborted' });
});

test('views are notified once the connection is back', () => {
  const listener = vi.fn();
  const end = onAttachmentTransportRecovered(listener);
  notifyAttachmentTransportRecovered();
  end();
  notifyAttachmentTransportRecovered();
  expect(listener).toHaveBeenCalledTimes(1);
});
