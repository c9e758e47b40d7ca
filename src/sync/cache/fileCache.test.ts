/*
 * Runs the download, lookup and reading of cached files through the index and the store, with the
 * global fetch replaced by a relay that serves byte ranges from memory. Each test begins signed in
 * with an empty cache directory, so the relay's calls and the index entry show what was fetched
 * and recorded. Some tests delete a slot or switch the account during a request, to check that no
 * byte counts as cached which the slot lacks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  evictCachedFile,
  type FillCacheRequest,
  fillCache,
  lookupCachedFile,
  mobileDownloadAllowed,
  readCachedFileBase64,
  readCachedPrefix,
} from './fileCache';
import {
  __resetFileCacheMemo,
  cacheDir,
  cachedFileOnDisk,
  clearFileCache,
  configureFileCacheScope,
  isCacheDownloading,
  markRangeCached,
  onFileCacheScopeInvalidation,
  prepareCacheEntry,
  purgeFileCacheKeepScope,
  readIndex,
  scopedCacheKey,
} from './fileCacheStore';

/**
 * Has to equal the chunk size of fillCache, as the tests count requests and progress steps: 2.5
 * chunks take three requests.
 */
const CHUNK = 1_048_576;
/**
 * No byte is zero, so a gap filled with zeros can't pass for content. The pattern repeats every
 * 251 bytes, which doesn't divide a chunk, so a chunk written in another's place is noticed too.
 */
const CONTENT = Uint8Array.from({ length: 2.5 * CHUNK }, (_, at) => at % 251 || 1);
const STAT = { size: CONTENT.length, mtimeMs: 7, mime: 'video/mp4' };
const PATH = 'clip.mp4';

const serve = async (_url: string, request: RequestInit): Promise<Response> => {
  const range = new Headers(request.headers).get('Range') ?? '';
  const [start = 0, end = 0] = range.match(/\d+/g)?.map(Number) ?? [];
  return new Response(CONTENT.slice(start, end + 1), {
    status: 206,
    headers: { 'Content-Range': `bytes ${start}-${end}/${CONTENT.length}` },
  });
};
const relay = vi.fn(serve);

const requestOf = (change: Partial<FillCacheRequest> = {}): FillCacheRequest => ({
  machineId: 'm',
  sessionId: 's',
  path: PATH,
  stat: STAT,
  url: 'https://relay.example/1',
  ...change,
});
/**
 * Computed at each call because the key contains the current account: after a switch to bob, find
 * and entryOf look for bob's copy.
 */
const key = () => scopedCacheKey('m', 's', PATH);
const find = (version?: { size: number; mtimeMs: number }) => lookupCachedFile('m', 's', PATH, version);
const entryOf = async () => (await readIndex()).entries[key()];
const slot = async () => cacheDir().file((await entryOf())?.fileName ?? '');
/** Null without a complete copy. */
const isCopyTrue = async () => {
  const copy = await readCachedFileBase64('m', 's', PATH);
  return copy && Buffer.from(copy.base64, 'base64').equals(CONTENT);
};

/** Caches the last chunk, as a media player does first. */
async function playLastChunk() {
  // Creates the slot anew if it is gone, and then drops what the entry counted as cached. The
  // range recorded below doesn't start at 0, so bytesCached stays 0 in that case.
  const { file } = await prepareCacheEntry(key(), PATH, STAT);
  await file.writeAt(2 * CHUNK, CONTENT.slice(2 * CHUNK));
  await markRangeCached(key(), [2 * CHUNK, STAT.size - 1]);
}

beforeEach(async () => {
  // The index stays in memory between tests, and without this reset a test could see entries whose
  // files are deleted below.
  __resetFileCacheMemo();
  await cacheDir().delete();
  configureFileCacheScope('https://one.example', 'ada');
  vi.stubGlobal('fetch', relay);
});

afterEach(() => {
  relay.mockClear();
  vi.unstubAllGlobals();
});

test('a file is downloaded once, chunk by chunk, and is there afterwards', async () => {
  const progress = vi.fn();
  const filling = fillCache(requestOf({ onProgress: progress }));
  // Demands the very same promise, so fillCache must hand on the shared one; an async function
  // would wrap it in a new one.
  expect(fillCache(requestOf())).toBe(filling);
  expect(isCacheDownloading(key())).toBe(true);
  const uri = await filling;

  expect(relay).toHaveBeenCalledTimes(3);
  expect(progress.mock.calls.map(([{ bytesCached }]) => bytesCached)).toEqual([
    0,
    CHUNK,
    2 * CHUNK,
    STAT.size,
  ]);
  expect(isCacheDownloading(key())).toBe(false);
  expect(await find(STAT)).toEqual({ status: 'hit', uri });
  expect(await find()).toEqual({ status: 'hit', uri, stat: STAT });
  expect(await find({ ...STAT, mtimeMs: 8 })).toEqual({ status: 'miss' });
  expect(await isCopyTrue()).toBe(true);
});

test('a download goes on where it was broken off, also after a restart of the app', async () => {
  relay.mockImplementationOnce(serve).mockRejectedValueOnce(new Error('connection lost'));
  await expect(fillCache(requestOf())).rejects.toThrow('connection lost');
  expect(await find(STAT)).toEqual({ status: 'partial', bytesCached: CHUNK });
  expect(await readCachedPrefix('m', 's', PATH, 3)).toEqual(CONTENT.slice(0, 3));

  // Forgets the index in memory, so the second download must learn from index.json that the first
  // chunk is there. The account is forgotten too and must be set again, as it is part of the key.
  __resetFileCacheMemo();
  configureFileCacheScope('https://one.example', 'ada');
  relay.mockClear();
  await fillCache(requestOf());
  expect(relay).toHaveBeenCalledTimes(2);
  expect(await isCopyTrue()).toBe(true);
});

test('a slot that the system deleted does not pass for complete when a player writes into a new one', async () => {
  await fillCache(requestOf());
  await (await slot()).delete();
  expect(await find(STAT)).toEqual({ status: 'miss' });
  await playLastChunk();

  // The write at the end stretches the new slot to its full length, so the length alone can't
  // reveal that the first two chunks are missing.
  expect((await cachedFileOnDisk(key())).bytes).toBe(STAT.size);
  expect(await find(STAT)).toEqual({ status: 'partial', bytesCached: 0 });
  expect(await isCopyTrue()).toBeNull();
  expect(await readCachedPrefix('m', 's', PATH, 3)).toBeNull();
  await fillCache(requestOf());
  expect(await isCopyTrue()).toBe(true);
});

test('a download that loses its slot on the way does not count the lost bytes as cached', async () => {
  // The second chunk starts at 1,048,576. The player's new slot resets bytesCached to 0, which is
  // less than that start, so the update refuses the chunk instead of recording a prefix with a
  // hole.
  relay.mockImplementationOnce(serve).mockImplementationOnce(async (url, request) => {
    await (await slot()).delete();
    await playLastChunk();
    return serve(url, request);
  });
  await expect(fillCache(requestOf())).rejects.toThrow('cache slot size mismatch');
  expect(await find(STAT)).toEqual({ status: 'partial', bytesCached: 0 });
});

test.each([
  [{ status: 412 }, 'x', 'The file changed on the computer; reopen it'],
  [{ status: 500 }, 'x', 'File relay answered HTTP 500'],
  [{ status: 206 }, '', 'File relay returned no data'],
  [{ status: 200 }, 'x', 'Relay range mismatch: 200 to a partial Range request'],
])('the answer %o with the body "%s" fails the download', async (init, body, message) => {
  relay.mockResolvedValueOnce(new Response(body, init));
  await expect(fillCache(requestOf())).rejects.toThrow(message);
  expect(await entryOf()).toMatchObject({ bytesCached: 0 });
});

test('another account, an abort or a clean-up stops a download, which then writes nothing more', async () => {
  const interruptions = [
    () => configureFileCacheScope('https://one.example', 'bob'),
    () => abort.abort(),
    () => void purgeFileCacheKeepScope(),
  ];
  // Declared outside the loop because the second interruption reads it only when called, and must
  // abort the controller of the current round.
  let abort = new AbortController();
  for (const interrupt of interruptions) {
    abort = new AbortController();
    relay.mockClear();
    relay.mockImplementationOnce(async (url, request) => {
      interrupt();
      return serve(url, request);
    });
    await expect(fillCache(requestOf({ signal: abort.signal }))).rejects.toThrow('aborted');
    expect(relay).toHaveBeenCalledTimes(1);
    // After the switch, key() already names bob's file, and the clean-up may have removed the
    // entry: a missing entry counts as 0.
    expect((await entryOf())?.bytesCached ?? 0).toBe(0);
  }
});

test('a sign-out leaves nothing on the device, and no account sees the files of another', async () => {
  await fillCache(requestOf());
  // Noted before the switch, since bob's key finds no entry and the sign-out empties the index.
  const { fileName = '' } = (await entryOf()) ?? {};
  configureFileCacheScope('https://one.example', 'bob');
  expect(await find()).toEqual({ status: 'miss' });

  const invalidated = vi.fn();
  const end = onFileCacheScopeInvalidation(invalidated);
  await clearFileCache();
  end();
  expect(invalidated).toHaveBeenCalledTimes(1);
  expect(await cacheDir().file(fileName).length()).toBeNull();
  expect(await cacheDir().file('index.json').length()).toBeNull();
  await expect(fillCache(requestOf())).rejects.toThrow('not signed in');
});

test('room for a file is made by its full size', async () => {
  const prepare = (path: string, mib: number) =>
    prepareCacheEntry(scopedCacheKey('m', 's', path), path, { ...STAT, size: mib * CHUNK });
  vi.useFakeTimers({ now: 1 });
  for (const [path, mib] of [
    ['a', 600],
    ['b', 300],
    ['c', 200],
  ] as const) {
    // The times 1, 2 and 3 make "a" the oldest. No content is written, yet 600 + 300 + 200 = 1100
    // MiB exceed the limit of 1024; without "a", 500 remain.
    await prepare(path, mib);
    vi.advanceTimersByTime(1);
  }
  vi.useRealTimers();
  const paths = Object.keys((await readIndex()).entries).map((entry) => JSON.parse(entry).at(-1));
  expect(paths).toEqual(['b', 'c']);
});

test('an empty file needs no request, and a slot that grew too long is thrown away', async () => {
  const stat = { ...STAT, size: 0 };
  await fillCache(requestOf({ stat }));
  expect(relay).not.toHaveBeenCalled();
  expect(await find(stat)).toMatchObject({ status: 'hit' });

  // Five bytes are more than the size 0, so the lookup evicts the slot and its entry. The eviction
  // at the end then finds nothing and still resolves.
  await (await slot()).writeAt(0, CONTENT.slice(0, 5));
  expect(await find()).toEqual({ status: 'miss' });
  expect(await entryOf()).toBeUndefined();
  await evictCachedFile('m', 's', PATH);
});

test('phones download no more than 50 MiB', async () => {
  expect([0, 52_428_800, 52_428_801, -1, 1.5, undefined].map(mobileDownloadAllowed)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
  // Signed out, the request still fails for its size, because fillCache checks that before the
  // account.
  await clearFileCache();
  const tooLarge = requestOf({ stat: { ...STAT, size: 60 * CHUNK } });
  await expect(fillCache(tooLarge)).rejects.toThrow('Mobile downloads are limited to 50 MiB');
});
