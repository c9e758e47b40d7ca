import { beforeEach, describe, expect, it, vi } from 'vitest';
import { encodeBase64 } from '@/encryption/base64';
import { platformName } from '@/platform/runningApp';
import { lookupCachedFile } from '@/sync/cache/fileCache';
import { openSessionFileRelay } from '@/sync/files/fileRelay';
import {
  sessionBash,
  sessionListDirectory,
  sessionReadFile,
  sessionSupportsFileStream,
} from '@/sync/ops/sessionFiles';
import { fetchDaemonHello } from '@/sync/socket/daemonHello';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { isConnectionFailure } from '@/utils/loadError';
import { loadFileDiff } from './loadFileDiff';
import { loadSessionFile, mayLoadLater } from './loadSessionFile';

vi.mock('@/sync/ops/sessionFiles');
vi.mock('@/sync/files/fileRelay');
vi.mock('@/sync/socket/daemonHello');
vi.mock('@/platform/runningApp', async (original) => ({
  ...(await original<object>()),
  platformName: vi.fn(() => 'web'),
}));
vi.mock('@/sync/cache/fileCache', async (original) => ({
  ...(await original<object>()),
  lookupCachedFile: vi.fn(),
}));

const base64 = (text: string) => encodeBase64(new TextEncoder().encode(text));
const load = (path: string, localPath: string | null = null) =>
  loadSessionFile({ sessionId: 'a', path, localPath }, new AbortController().signal);
const diffOf = (path: string) => loadFileDiff({ sessionId: 'a', path, localPath: null });
const useMachine = (os: string) =>
  storage
    .getState()
    .applySessions([sessionRow({ metadata: { machineId: 'm', path: '/work', host: 'h', os } })]);

beforeEach(() => {
  vi.resetAllMocks();
  vi.mocked(platformName).mockReturnValue('web');
  vi.mocked(lookupCachedFile).mockResolvedValue({ status: 'miss' });
  useMachine('linux');
  storage.setState({ daemonInfoByMachine: new Map([['m', { version: '1', capabilities: [] }]]) });
  vi.mocked(sessionSupportsFileStream).mockReturnValue(true);
  vi.mocked(sessionListDirectory).mockImplementation(async (_id, path) => {
    const isFolder = path === '' || path.startsWith('docs');
    return { success: isFolder, entries: isFolder ? [{ name: 'a.md', size: 9 }] : [] };
  });
});

describe('a file of this device', () => {
  it.each([
    ['a.md', { success: true, content: base64('# A') }, { kind: 'text', text: '# A' }],
    ['a.md', { success: true, content: '' }, { kind: 'text', text: '' }],
    ['a.md', { success: true, content: base64('a\0b') }, { kind: 'binary' }],
    [
      'a.svg',
      { success: true, content: 'PHN2Zz4=' },
      { kind: 'image', uri: 'data:image/svg+xml;base64,PHN2Zz4=' },
    ],
    ['a.md', { success: false, code: 'too_large' }, { kind: 'external' }],
    ['build.bin', { success: false, code: 'too_large' }, { kind: 'external' }],
    ['build.bin', { success: true, content: base64('a\0b') }, { kind: 'external' }],
    ['Makefile', { success: true, content: base64('all:') }, { kind: 'text', text: 'all:' }],
    ['empty.png', { success: true, content: '' }, { kind: 'text', text: '' }],
  ])('%s, read as %j, shows as %j', async (path, read, shown) => {
    vi.mocked(sessionReadFile).mockResolvedValue(read);
    expect(await load(path, `/work/${path}`)).toMatchObject(shown);
  });

  it('reports why it cannot be read', async () => {
    vi.mocked(sessionReadFile).mockResolvedValue({ success: false, error: 'no such file' });
    await expect(load('a.md', '/work/a.md')).rejects.toThrow('no such file');
  });
});

describe('a file of another machine', () => {
  it('may be empty', async () => {
    vi.mocked(openSessionFileRelay).mockResolvedValue({ success: true, url: 'https://relay/1', size: 0 });
    expect(await load('a.md')).toMatchObject({ kind: 'text', text: '' });
  });

  it('may be written to while it is read', async () => {
    const sizes = [1, 2, 3];
    vi.mocked(openSessionFileRelay).mockImplementation(async () => {
      const size = sizes.shift() ?? 4;
      return { success: true, url: `https://relay/${size}`, size };
    });
    const relay = vi.fn(async (url: string) =>
      url.endsWith('3') ? new Response('log') : new Response('', { status: 412 }),
    );
    vi.stubGlobal('fetch', relay);
    expect(await load('a.log')).toMatchObject({ kind: 'text', text: 'log' });
    vi.mocked(sessionReadFile).mockResolvedValueOnce({ success: true, content: base64('all of it') });
    expect(await load('a.log')).toMatchObject({ kind: 'text', text: 'all of it' });
    expect(relay).toHaveBeenCalledTimes(8);
    vi.mocked(sessionReadFile).mockResolvedValueOnce({ success: false, error: 'busy' });
    await expect(load('a.log')).rejects.toThrow('written to all the time');
  });

  it.each([
    ['Makefile', 4, 'all:', { kind: 'text', text: 'all:' }],
    ['build.bin', 3, 'a\0b', { kind: 'binary' }],
    ['disk.img', 2_000_000, '', { kind: 'binary' }],
  ])(
    'is judged by its content where its name does not say what it is: %s',
    async (path, size, body, shown) => {
      vi.mocked(openSessionFileRelay).mockResolvedValue({ success: true, url: 'https://relay/1', size });
      vi.stubGlobal('fetch', async () => new Response(body));
      expect(await load(path)).toMatchObject(shown);
    },
  );

  it('can be tried again after a lost connection, but not after a refusal that mentions the network', async () => {
    const isLost = async () => isConnectionFailure(await load('a.md').catch((error) => error));
    vi.stubGlobal('fetch', async () => {
      throw new TypeError('Failed to fetch');
    });
    vi.mocked(openSessionFileRelay).mockResolvedValueOnce({ success: true, url: 'https://relay/1', size: 1 });
    expect(await isLost()).toBe(true);
    vi.mocked(openSessionFileRelay).mockResolvedValueOnce({ success: false, error: 'EACCES: /network/a.md' });
    expect(await isLost()).toBe(false);
  });

  it('may be a folder', async () => {
    for (const path of ['docs', 'docs.md/']) {
      expect(await load(path)).toEqual({ kind: 'folder', entries: [{ name: 'a.md', size: 9 }] });
    }
  });

  it.each([
    ['a.md', 7_000_000, 'too large to preview here. Use Download'],
    ['a.md', 40_000_000, 'larger than 32 MB and cannot be downloaded'],
    ['a.png', 40_000_000, 'larger than 32 MB and cannot be downloaded'],
  ])('that is too large says what can be done: %s, %i', async (path, size, words) => {
    vi.mocked(openSessionFileRelay).mockResolvedValue({ success: true, url: 'https://relay/1', size });
    const failure = await load(path).catch((error) => error);
    expect(failure.message).toContain(words);
    expect(mayLoadLater(failure)).toBe(false);
  });

  it.each(['photo.png', 'letter.docx'])(
    'that is not what its name says cannot be shown, now or later: %s',
    async (path) => {
      vi.mocked(openSessionFileRelay).mockResolvedValue({ success: true, url: 'https://relay/1', size: 5 });
      vi.stubGlobal('fetch', async () => new Response('words'));
      const failure = await load(path).catch((error) => error);
      expect(failure.key).toBe('files.cannotDisplayBinary');
      expect(mayLoadLater(failure)).toBe(false);
    },
  );

  it.each([
    ['a.md', 'Update the desktop app to stream them.'],
    ['', 'Invalid file path link'],
  ])('with the path "%s" and without streaming fails with "%s"', async (path, failure) => {
    vi.mocked(sessionSupportsFileStream).mockReturnValue(false);
    await expect(load(path)).rejects.toThrow(failure);
  });

  it('shows from the cached copy of a phone while the machine does not answer', async () => {
    vi.mocked(platformName).mockReturnValue('ios');
    vi.mocked(lookupCachedFile).mockResolvedValue({ status: 'hit', uri: 'file:///copy.md' });
    vi.mocked(fetchDaemonHello).mockReturnValue(new Promise(() => {}));
    storage.setState({ daemonInfoByMachine: new Map() });
    expect(await load('a.md')).toEqual({ kind: 'streamed', previewKind: 'text' });
  });

  it('does not ask to update a machine that is offline', async () => {
    vi.mocked(sessionSupportsFileStream).mockReturnValue(false);
    storage.setState({ daemonInfoByMachine: new Map() });
    await expect(load('a.md')).rejects.toThrow('offline');
  });
});

describe('the changes of a file', () => {
  beforeEach(() => {
    vi.mocked(sessionBash).mockResolvedValue({ success: true, stdout: '+new\n', stderr: '' });
  });

  it('are requested with its name as one word of the command', async () => {
    expect(await diffOf("it's $(rm x).md")).toBe('+new\n');
    expect(sessionBash).toHaveBeenCalledWith('a', {
      command: "git diff --no-ext-diff -- 'it'\\''s $(rm x).md'",
      cwd: '/work',
      timeout: 5000,
    });
  });

  it('are not requested where the name could run a command', async () => {
    useMachine('win32');
    expect(await diffOf('a&calc&.txt')).toBeNull();
    expect(sessionBash).not.toHaveBeenCalled();
    expect(await diffOf('a.txt')).toBe('+new\n');
  });

  it('are the unstaged ones, or else the staged ones, in the other order for a staged file', async () => {
    vi.mocked(sessionBash).mockImplementation(async (_id, { command }) => ({
      success: true,
      stdout: command.includes('both') || command.includes('--cached') ? command : '',
      stderr: '',
    }));
    expect(await diffOf('staged.md')).toContain('--cached');
    expect(await diffOf('both.md')).not.toContain('--cached');
    expect(
      await loadFileDiff({ sessionId: 'a', path: 'both.md', localPath: null, isStaged: true }),
    ).toContain('--cached');
  });

  it('of an image show only when it was deleted', async () => {
    const stdout = 'diff --git a/a.png b/a.png\nBinary files a/a.png and b/a.png differ\n';
    vi.mocked(sessionBash).mockResolvedValueOnce({ success: true, stdout, stderr: '' });
    expect(await diffOf('a.png')).toBeNull();
    const deletion = `deleted file mode 100644\n${stdout}`;
    vi.mocked(sessionBash).mockResolvedValueOnce({ success: true, stdout: deletion, stderr: '' });
    expect(await diffOf('a.png')).toBe(deletion);
  });
});
