/** A player on the phone's side, a relay on the other: both speak real HTTP. */
import { mkdtemp, rm, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { FileStreamModule } from '@/platform/fileStreamModule';
import { createLoopbackServer } from '@/platform/fileStreamModule.fixture';
import { lookupCachedFile } from '@/sync/cache/fileCache';
import {
  cacheDir,
  clearFileCacheScope,
  configureFileCacheScope,
  isCacheDownloading,
  purgeFileCacheKeepScope,
  readIndex,
  scopedCacheKey,
} from '@/sync/cache/fileCacheStore';
import { startTestPlatform, type TestPlatform } from '../../../local-platform/server/testPlatform';
import { __resetStreamProxy, openStreamedMedia, type StreamHandle } from './openStreamedMedia';

const native = vi.hoisted((): { module: FileStreamModule | null } => ({ module: null }));

vi.mock('@/platform/fileStreamModule', () => ({
  // Called only once, so a proxy lets each test replace the module.
  fileStreamModule: () =>
    new Proxy({}, { get: (_none, name) => native.module && Reflect.get(native.module, name) }),
}));

const MIB = 1_048_576;
const FILM = Uint8Array.from({ length: 3 * MIB }, (_, at) => at % 251);
const STAT = { size: FILM.length, mtimeMs: 1, mime: 'video/mp4' };
const WHOLE = { start: 0, end: FILM.length - 1 };

let local: TestPlatform;
let folder: string;
let film: string;
let loopback: Required<FileStreamModule>;
const progress = vi.fn();
const fetches = vi.spyOn(globalThis, 'fetch');

beforeAll(async () => {
  local = await startTestPlatform();
  folder = await mkdtemp(join(tmpdir(), 'films-'));
  film = join(folder, 'film.mp4');
});
afterAll(async () => {
  await local.end();
  await rm(folder, { recursive: true, maxRetries: 10 });
});

beforeEach(async () => {
  await writeFile(film, FILM);
  loopback = createLoopbackServer();
  native.module = loopback;
  configureFileCacheScope('https://one.example', 'ada');
  await purgeFileCacheKeepScope();
  fetches.mockClear();
  progress.mockClear();
});
afterEach(async () => {
  __resetStreamProxy();
  await loopback.stop();
});

const tryOpen = (stat = STAT) => {
  const url = local.relay(film, 'video/mp4');
  return openStreamedMedia({
    machineId: 'm',
    sessionId: 's',
    path: 'film.mp4',
    stat,
    url,
    onProgress: progress,
  });
};
const open = async (): Promise<StreamHandle> => {
  const stream = await tryOpen();
  if (!stream) throw new Error('No stream');
  return stream;
};
const key = () => scopedCacheKey('m', 's', 'film.mp4');
const play = ({ localUrl }: StreamHandle, range?: string, method = 'GET') =>
  fetch(localUrl, { method, headers: range ? { Range: range } : {} });
const relayed = () =>
  fetches.mock.calls.flatMap(([url, request]) =>
    String(url).includes('/v1/relay/') ? [new Headers(request?.headers).get('Range')] : [],
  );
const chunk = (number: number) => `bytes=${number * MIB}-${(number + 1) * MIB - 1}`;

test.each([
  ['in parts', true],
  ['in one piece', false],
])(
  'a player that is answered %s gets the range that it requests, and nothing else is fetched',
  async (_how, inParts) => {
    if (!inParts) native.module = { ...loopback, beginResponse: undefined };
    const stream = await open();

    const first = await play(stream, 'bytes=0-1');
    expect([first.status, first.headers.get('Content-Range')]).toEqual([206, `bytes 0-1/${FILM.length}`]);
    expect(first.headers.get('Content-Type')).toBe('video/mp4');
    expect(new Uint8Array(await first.arrayBuffer())).toEqual(FILM.slice(0, 2));
    expect(relayed()).toEqual([chunk(0)]);

    // As a player does when someone jumps ahead.
    const [from, to] = [2 * MIB - 10, 2 * MIB + 10];
    const jump = await play(stream, `bytes=${from}-${to}`);
    expect(new Uint8Array(await jump.arrayBuffer())).toEqual(FILM.slice(from, to + 1));
    expect(relayed()).toEqual([chunk(0), chunk(1), chunk(2)]);
    expect(progress).toHaveBeenLastCalledWith({ bytesCached: FILM.length, size: FILM.length });

    const whole = await play(stream);
    expect([whole.status, whole.headers.get('Content-Range')]).toEqual([
      206,
      `bytes ${WHOLE.start}-${WHOLE.end}/${FILM.length}`,
    ]);
    expect(Buffer.from(await whole.arrayBuffer()).equals(FILM)).toBe(true);
    const filled = stream.startFill();
    expect(isCacheDownloading(key())).toBe(true);
    await filled;
    expect(isCacheDownloading(key())).toBe(false);
    expect(relayed()).toHaveLength(3);
    expect(await lookupCachedFile('m', 's', 'film.mp4', STAT)).toMatchObject({ status: 'hit' });
  },
);

test('HEAD requests and ranges outside the file are answered, too', async () => {
  const stream = await open();
  const head = await play(stream, undefined, 'HEAD');
  expect([head.status, head.headers.get('Content-Length')]).toEqual([200, String(FILM.length)]);
  const beyond = await play(stream, `bytes=${FILM.length}-`);
  expect([beyond.status, beyond.headers.get('Content-Range')]).toEqual([416, `bytes */${FILM.length}`]);
  expect(relayed()).toEqual([]);
});

test('requests for the same chunk share one fetch', async () => {
  const stream = await open();
  const answers = await Promise.all([
    play(stream, 'bytes=0-9'),
    play(stream, 'bytes=5-20'),
    stream.startFill(),
  ]);
  expect(answers.slice(0, 2).map((answer) => answer instanceof Response && answer.status)).toEqual([
    206, 206,
  ]);
  expect(relayed()).toEqual([chunk(0), chunk(1), chunk(2)]);
});

test('a file that changes while it plays ends the playback, and no version is mixed with another', async () => {
  const stream = await open();
  await (await play(stream, 'bytes=0-1')).arrayBuffer();
  await utimes(film, 5, 5);
  expect((await play(stream, `bytes=${MIB}-`)).status).toBe(500);
  await expect(stream.startFill()).rejects.toThrow('The file changed on the computer; reopen it');
  // The stream that had begun before ends.
  await expect(play(stream, 'bytes=0-').then((answer) => answer.arrayBuffer())).rejects.toThrow();
  // A new stream gets the new version.
  await tryOpen({ ...STAT, mtimeMs: 2 });
  expect(progress).toHaveBeenLastCalledWith({ bytesCached: 0, size: FILM.length });
});

test('a player gets no gap for bytes that the system has deleted', async () => {
  const stream = await open();
  await (await play(stream, 'bytes=0-1')).arrayBuffer();
  const [entry] = Object.values((await readIndex()).entries);
  await cacheDir()
    .file(entry?.fileName ?? '')
    .create();
  expect((await play(stream, 'bytes=0-1')).status).toBe(500);
});

test('an address ends with its stream, and with the account', async () => {
  const ends = [
    (stream: StreamHandle) => stream.stop(),
    () => configureFileCacheScope('https://one.example', 'bob'),
  ];
  for (const end of ends) {
    const stream = await open();
    end(stream);
    expect((await play(stream)).status).toBe(404);
  }
});

test.each([
  ['that the system has ended', () => loopback.stop()],
  ["that outlives a reload of the app's script", __resetStreamProxy],
])('a server %s is started again', async (_which, interrupt) => {
  await open();
  await interrupt();
  const stream = await open();
  expect((await play(stream, 'bytes=0-1')).status).toBe(206);
});

test('without an account or a server there is no stream, and none of a film that is too long for a phone', async () => {
  await expect(tryOpen({ ...STAT, size: 60 * MIB })).rejects.toThrow(
    'Mobile downloads are limited to 50 MiB',
  );
  native.module = { ...loopback, start: async () => ({ ok: false }) };
  expect(await tryOpen()).toBeNull();
  clearFileCacheScope();
  expect(await tryOpen()).toBeNull();
});
