import { beforeEach, expect, it, vi } from 'vitest';
import { saveBase64File, saveUriFile } from './saveFile.native';
import { sanitizeFileName } from './saveRequest';

const MIB = 1_048_576;

const device = vi.hoisted(() => ({
  files: new Map<string, { size: number; content: unknown }>(),
  canShare: true,
}));
const shareAsync = vi.hoisted(() => vi.fn<(uri: string, options: object) => Promise<void>>());

vi.mock('expo-sharing', () => ({ shareAsync, isAvailableAsync: async () => device.canShare }));
vi.mock('expo-file-system', () => {
  const join = (parts: (string | { uri: string })[]) =>
    parts.map((part) => (typeof part === 'string' ? part : part.uri)).join('/');
  class Directory {
    uri: string;
    constructor(...parts: (string | Directory)[]) {
      this.uri = join(parts);
    }
  }
  class File extends Directory {
    create() {}
    write(content: string | Uint8Array) {
      device.files.set(this.uri, { size: content.length, content });
    }
    bytes = async () => new Uint8Array(3);
    get name() {
      return this.uri.split('/').at(-1);
    }
    get size() {
      return device.files.get(this.uri)?.size;
    }
  }
  return { Directory, File, Paths: { cache: new Directory('file:///cache') } };
});

const SAVED = 'file:///cache/saved-files';

beforeEach(() => {
  device.files.clear();
  device.canShare = true;
  shareAsync.mockReset().mockResolvedValue();
});

it('shares the content of a data URI under a clean name, as what it is', async () => {
  const uri = 'data:image/png;base64,AAAA';
  expect(await saveUriFile({ uri, fileName: '../a:b.png', dialogTitle: 'Save' })).toEqual({ ok: true });
  expect(device.files.get(`${SAVED}/a_b.png`)?.content).toBe('AAAA');
  expect(shareAsync).toHaveBeenCalledWith(`${SAVED}/a_b.png`, {
    mimeType: 'image/png',
    UTI: 'public.png',
    dialogTitle: 'Save',
  });
});

it('shares a local file where it lies, unless it has another name or is too large', async () => {
  device.files.set('file:///photos/a.png', { size: 3, content: '' });
  device.files.set('file:///photos/film.mov', { size: 60 * MIB, content: '' });
  const save = (uri: string, fileName: string) => saveUriFile({ uri, fileName });
  await save('file:///photos/a.png', 'a.png');
  await save('file:///photos/a.png', 'b.png');
  expect(shareAsync.mock.calls.map(([uri]) => uri)).toEqual(['file:///photos/a.png', `${SAVED}/b.png`]);
  expect(await save('file:///photos/film.mov', 'film.mov')).toEqual({
    ok: false,
    message: 'Mobile downloads are limited to 50 MiB',
  });
});

it.each([
  ['without a known size', {}, 'Mobile downloads require a known size of at most 50 MiB', 1],
  [
    'that is too large',
    { 'content-length': `${50 * MIB + 1}` },
    'Mobile downloads require a known size of at most 50 MiB',
    1,
  ],
  ['that fits', { 'content-length': `${50 * MIB}` }, undefined, 2],
])(
  'requests the size of a file on the web first, and does not download one %s',
  async (_what, headers, message, requests) => {
    const fetched = vi.fn(
      async (_url: string, { method }: RequestInit) => new Response(method ? null : 'abc', { headers }),
    );
    vi.stubGlobal('fetch', fetched);
    const result = await saveUriFile({ uri: 'https://a.example/c.png', fileName: 'c.png' });
    vi.unstubAllGlobals();
    expect(result).toEqual(message ? { ok: false, message } : { ok: true });
    expect(fetched).toHaveBeenCalledTimes(requests);
  },
);

it('reports where the file is when sharing is unavailable, and shares nothing once the caller has cancelled', async () => {
  device.canShare = false;
  expect(await saveBase64File({ base64: 'AAAA', fileName: 'a' })).toEqual({
    ok: false,
    message: `Sharing unavailable. Saved to ${SAVED}/a`,
  });
  const cancelled = { uri: 'file:///a.png', fileName: 'a.png', isActive: () => false };
  expect(await saveUriFile(cancelled)).toEqual({ ok: false, message: 'File action cancelled' });
  expect(shareAsync).not.toHaveBeenCalled();
});

it.each([
  ['a/b\\c.txt', 'c.txt'],
  ['beds/.env', 'env'],
  [' .', 'download'],
  ['. .', 'download'],
  ['why?\n.txt', 'why__.txt'],
  ['photo\u202egpj.exe', 'photo_gpj.exe'],
  ['x'.repeat(200), 'x'.repeat(180)],
  [`${'x'.repeat(179)}🌱`, 'x'.repeat(179)],
])('calls %j %j', (name, clean) => {
  expect(sanitizeFileName(name)).toBe(clean);
});
