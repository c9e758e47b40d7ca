/*
 * Runs real loads against a pretend machine and checks the state that each one leaves in its
 * store. The stat, the opening of the relay and the media stream are mocked, and so is `fetch`,
 * but the file cache is the real one. The stat and the relay both read the shared `file` when they
 * are called, so a test changes the machine's file by assigning to it, even in the middle of a
 * download. Within a test, a second load of the same path finds the copy that the first one left,
 * so the order of the steps matters. The cache is emptied before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createStore } from 'zustand/vanilla';
import { openStreamedMedia } from '@/files/stream/openStreamedMedia';
import type { FilePreviewKind } from '@/files/stream/planFileFetch';
import { lookupCachedFile } from '@/sync/cache/fileCache';
import { configureFileCacheScope, purgeFileCacheKeepScope } from '@/sync/cache/fileCacheStore';
import { openSessionFileRelay } from '@/sync/files/fileRelay';
import type { SessionFileStat } from '@/sync/files/sessionFileStatCoalescer';
import { sessionFileStat } from '@/sync/ops/sessionFiles';
import { type StreamedFileState, streamedStatusText, UNKNOWN_FILE } from './streamedFileState';
import { startStreamedLoad } from './streamedLoad';

vi.mock('@/sync/ops/sessionFiles');
vi.mock('@/sync/files/fileRelay');
vi.mock('@/files/stream/openStreamedMedia');

const MIB = 1_048_576;

/** The file as its machine has it. */
let file: { text: string; mtimeMs: number };
/**
 * Answers with the bytes of the moment, not those of the stat. Both ends of a range are inclusive,
 * hence `end + 1`: `bytes=0-3` of "# Beans" gives the four bytes "# Be" and the total 7.
 */
const relay = vi.fn(async (_url: string, request: RequestInit): Promise<Response> => {
  const bytes = new TextEncoder().encode(file.text);
  const [start = 0, end = 0] = new Headers(request.headers).get('Range')?.match(/\d+/g)?.map(Number) ?? [];
  const headers = { 'Content-Range': `bytes ${start}-${end}/${bytes.length}` };
  return new Response(bytes.slice(start, end + 1), { status: 206, headers });
});
/**
 * The size counts UTF-16 units while the relay counts bytes. They agree as long as the texts of
 * the tests are ASCII.
 */
const statNow = (): SessionFileStat => ({ success: true, size: file.text.length, mtimeMs: file.mtimeMs });

const loads: { stop(): void }[] = [];
function show(kind: FilePreviewKind, path = 'a.md') {
  const store = createStore<StreamedFileState>(() => UNKNOWN_FILE);
  const load = startStreamedLoad(
    { machineId: 'm', sessionId: 's', path, kind, mimeType: 'text/plain' },
    store,
  );
  loads.push(load);
  const status = () => streamedStatusText(store.getState(), kind);
  // Polls until the listed fields match and ignores the others. A state that matches already
  // passes at once, so a test should name a field that sets the awaited state apart from the one
  // before.
  const becomes = (state: object) =>
    vi.waitFor(() => expect(store.getState()).toMatchObject(state), { timeout: 10_000 });
  return { load, store, status, becomes };
}

beforeEach(async () => {
  configureFileCacheScope('https://one.example', 'ada');
  await purgeFileCacheKeepScope();
  vi.stubGlobal('fetch', relay);
  file = { text: '# Beans', mtimeMs: 1 };
  // Clearing the mocks forgets their calls but keeps their implementations, so those that tests
  // replace are set again here. `relay` is not among them: a test that changes it for good has to
  // put it back.
  vi.mocked(sessionFileStat).mockImplementation(async () => statNow());
  vi.mocked(openSessionFileRelay).mockResolvedValue({ success: true, url: 'https://relay.example/1' });
});
afterEach(() => {
  // `splice(0)` empties the shared list while handing over its loads, so none is stopped again
  // after a later test.
  for (const load of loads.splice(0)) load.stop();
  vi.clearAllMocks();
});

test('a copy shows at once, and is confirmed or replaced when the machine answers', async () => {
  const first = show('text');
  await first.becomes({ content: { kind: 'text', text: '# Beans' } });
  expect(first.status()).toBe('Showing local cache (not verified with server)');
  expect(openSessionFileRelay).toHaveBeenCalledTimes(1);

  let answer = (_stat: SessionFileStat) => {};
  // The stat stays open until the test calls `answer`, which belongs to the latest request. This
  // holds the load at the point where the copy shows but is not yet confirmed.
  vi.mocked(sessionFileStat).mockImplementation(() => new Promise((resolve) => (answer = resolve)));
  const second = show('text');
  await second.becomes({ content: { text: '# Beans' }, verified: false });
  answer(statNow());
  await second.becomes({ verified: true });
  expect(second.status()).toBe('Loaded from local cache');
  // Still the one opening of the first load: a confirmed copy needs no relay.
  expect(openSessionFileRelay).toHaveBeenCalledTimes(1);

  // As long as "# Beans", 7 units, so that the time alone tells the versions apart.
  file = { text: '# Peas!', mtimeMs: 2 };
  const third = show('text');
  await third.becomes({ content: { text: '# Beans' } });
  answer(statNow());
  // The old copy was evicted and the file fetched anew. Content from a fresh download counts as
  // unverified until a later stat confirms it.
  await third.becomes({ content: { text: '# Peas!' }, verified: false });
});

test('a machine that is out of reach leaves the copy as it is', async () => {
  await show('text').becomes({ content: { text: '# Beans' } });
  vi.mocked(sessionFileStat).mockResolvedValue({ success: false, error: 'Machine offline' });
  const again = show('text');
  await again.becomes({ content: { text: '# Beans' } });
  expect(again.store.getState()).toMatchObject({ verified: false, failure: null });
  // Without a copy there is nothing to fall back on, so the same refusal becomes the failure of
  // the load.
  await show('text', 'other.md').becomes({ failure: { message: 'Machine offline' }, preparing: false });
});

// A known code gives the general message, whatever the error says. Without a code, the machine's
// own words are shown.
test.each([
  ['relay_unavailable', 'gone', 'File streaming is unavailable right now.'],
  [undefined, 'no such file', 'no such file'],
])('a relay that answers %s, "%s" shows "%s"', async (code, error, shown) => {
  vi.mocked(openSessionFileRelay).mockResolvedValue({ success: false, code, error });
  await show('text').becomes({ failure: { message: expect.stringContaining(shown) } });
});

test('a file that changes during its download is opened again, and one that keeps changing says so', async () => {
  file.text = 'a'.repeat(2 * MIB);
  const changed = () => Promise.resolve(new Response('', { status: 412 }));
  // Taken before the one-time answers are queued, so it is the normal relay, which the third
  // request gets again.
  const serve = relay.getMockImplementation() ?? changed;
  // The file changes between its first piece and the second.
  relay.mockImplementationOnce(serve).mockImplementationOnce(async () => {
    file = { text: 'b'.repeat(2 * MIB), mtimeMs: 2 };
    return changed();
  });
  // All "b": the second opening starts from a new stat, and no piece of the first version is left
  // in the copy.
  await show('text').becomes({ failure: null, content: { text: 'b'.repeat(2 * MIB) } });

  // Now each opening ends in a 412, until the load has used up its openings and gives up.
  relay.mockImplementation(changed);
  const restless = show('text', 'restless.log');
  await restless.becomes({ failure: { message: expect.stringContaining('written to all the time') } });
  expect(restless.status()).toBe('2.0 MB');
  // Puts the normal relay back, for the download below and for the tests that follow.
  relay.mockImplementation(serve);
  await restless.load.download();
  await restless.becomes({ failure: null, content: { text: file.text } });
});

test('a log that has grown between its stat and its opening shows its latest content', async () => {
  // The stat said 7 and the relay says 16. The differing size makes the load ask for the stat
  // again, which brings the new time.
  vi.mocked(openSessionFileRelay).mockImplementationOnce(async () => {
    file = { text: '# Beans and peas', mtimeMs: 2 };
    return { success: true, url: 'https://relay.example/1', size: file.text.length };
  });
  await show('text').becomes({ content: { text: '# Beans and peas' }, stat: { mtimeMs: 2 } });
});

test('what is too large to show can still be downloaded', async () => {
  file.text = 'x'.repeat(5 * MIB);
  const { load, becomes, status } = show('text');
  await becomes({ tooLarge: true });
  expect(status()).toBe('5.0 MB');
  expect(relay).not.toHaveBeenCalled();
  await load.download();
  // The copy is complete, but its content is over the budget and reads as null, so `tooLarge`
  // stays.
  await becomes({ tooLarge: true, source: { kind: 'cache' } });
  expect(status()).toBe('Showing local cache (not verified with server)');
});

test('a small file is judged by its content where its name does not say what it is', async () => {
  await show('binary', 'Makefile').becomes({ content: { kind: 'text', text: '# Beans' } });
  file.text = 'a\0b';
  await show('binary', 'build.bin').becomes({ content: { kind: 'binary' }, tooLarge: false });
});

test('a file that cannot be shown is fetched only for a download', async () => {
  file.text = 'x'.repeat(2 * MIB);
  const { load, becomes } = show('binary', 'disk.img');
  await becomes({ preparing: false, content: { kind: 'binary' } });
  expect(relay).not.toHaveBeenCalled();
  // Refuses once. The download rejects towards its caller, and `downloading` is reset even so, or
  // the second call would return without doing anything.
  vi.mocked(openSessionFileRelay).mockResolvedValueOnce({ success: false, error: 'busy' });
  await expect(load.download()).rejects.toThrow('busy');
  await load.download();
  await becomes({ source: { kind: 'cache' }, tooLarge: false, failure: null });
});

test('an image is checked before it is decoded', async () => {
  file.text = 'this is no picture';
  await show('image').becomes({ failure: { key: 'files.cannotDisplayBinary' }, content: null });
  // The new time and size make the load drop the cached text, which fails the check again before
  // the stat arrives.
  file = { text: '<svg xmlns="http://www.w3.org/2000/svg"/>', mtimeMs: 2 };
  await show('image').becomes({ content: { kind: 'image' }, failure: null });
});

test('a video plays from the proxy, and from the copy once it is downloaded', async () => {
  const stop = vi.fn();
  const startFill = async () => 'file:///copy.mp4';
  const localUrl = 'http://127.0.0.1:17870/stream/x';
  vi.mocked(openStreamedMedia).mockResolvedValue({ localUrl, startFill, stop });
  const { load, becomes } = show('video', 'a.mp4');
  await becomes({ source: { kind: 'proxy' }, content: { file: { uri: localUrl } } });
  // The stream fills the copy itself and returns another URI than the proxy's, so `download` has
  // to show it.
  await load.download();
  await becomes({ source: { kind: 'cache' }, content: { file: { uri: 'file:///copy.mp4' } } });
  load.stop();
  expect(stop).toHaveBeenCalled();

  const startFailing = () => Promise.reject(new Error('The file changed on the computer; reopen it'));
  vi.mocked(openStreamedMedia).mockResolvedValue({ localUrl, startFill: startFailing, stop });
  const cut = show('video', 'c.mp4');
  await cut.becomes({ source: { kind: 'proxy' } });
  // With a failed player, the download passes over `startFill`, which would reject here, and
  // fetches the file through the relay.
  cut.load.failPlayer();
  await cut.load.download();
  await cut.becomes({ source: { kind: 'cache' }, playerFailed: false, content: { kind: 'native' } });

  vi.mocked(openStreamedMedia).mockResolvedValue(null);
  await show('video', 'b.mp4').becomes({ failure: { message: expect.stringContaining('unavailable') } });
});

test('a load that was stopped reports nothing more', async () => {
  let arrive = () => {};
  relay.mockImplementationOnce(
    () => new Promise((resolve) => (arrive = () => resolve(new Response('late', { status: 500 })))),
  );
  const { load, store } = show('text');
  // Stopping must wait until the request is under way, or there would be no late answer to ignore.
  await vi.waitFor(() => expect(relay).toHaveBeenCalled());
  const before = store.getState();
  load.stop();
  arrive();
  await expect(load.copy()).rejects.toThrow();
  // Compares identity: any change through the store would have made a new state object.
  expect(store.getState()).toBe(before);
  expect(await lookupCachedFile('m', 's', 'a.md')).toEqual({ status: 'miss' });
});
