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
import { loadFileDiff, loadSessionFile, looksBinary } from './loadSessionFile';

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
  vi.mocked(sessionListDirectory).mockResolvedValue({ success: true, entries: [{ name: 'a.md', size: 9 }] });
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
    ['build.bin', { success: false }, { kind: 'external' }],
  ])('%s, read as %j, shows as %j', async (path, read, shown) => {
    vi.mocked(sessionReadFile).mockResolvedValue(read);
    expect(await load(path, `/work/${path}`)).toMatchObject(shown);
  });

  it('tells why it can not be read', async () => {
    vi.mocked(sessionReadFile).mockResolvedValue({ success: false, error: 'no such file' });
    await expect(load('a.md', '/work/a.md')).rejects.toThrow('no such file');
  });
});

describe('a file of another machine', () => {
  it('may be empty', async () => {
    vi.mocked(openSessionFileRelay).mockResolvedValue({ success: true, url: 'https://relay/1', size: 0 });
    expect(await load('a.md')).toMatchObject({ kind: 'text', text: '' });
  });

  it.each([
    ['a.md', 'Update the desktop app to stream them.'],
    ['', 'Invalid file path link'],
  ])('with the path "%s" and without streaming fails with "%s"', async (path, failure) => {
    vi.mocked(sessionSupportsFileStream).mockReturnValue(false);
    await expect(load(path)).rejects.toThrow(failure);
  });

  it('shows from the copy of a phone while nobody answers', async () => {
    vi.mocked(platformName).mockReturnValue('ios');
    vi.mocked(lookupCachedFile).mockResolvedValue({ status: 'hit', uri: 'file:///copy.md' });
    vi.mocked(fetchDaemonHello).mockReturnValue(new Promise(() => {}));
    storage.setState({ daemonInfoByMachine: new Map() });
    expect(await load('a.md')).toEqual({ kind: 'streamed', previewKind: 'text' });
  });

  it('asks for no update of a machine that is away', async () => {
    vi.mocked(sessionSupportsFileStream).mockReturnValue(false);
    storage.setState({ daemonInfoByMachine: new Map() });
    await expect(load('a.md')).rejects.toThrow('offline');
  });
});

it.each([
  ['tabs\tand\r\nlines', false],
  ['\x01'.repeat(100) + 'a'.repeat(900), false],
  ['\x01'.repeat(101) + 'a'.repeat(899), true],
  ['a\0', true],
  ['', false],
  [`\ufffd${'a'.repeat(49)}`, false],
  [`\ufffd${'a'.repeat(48)}`, true],
])('%j is binary: %s', (text, isBinary) => {
  expect(looksBinary(new TextEncoder().encode(text), text)).toBe(isBinary);
});

describe('the changes of a file', () => {
  beforeEach(() => {
    vi.mocked(sessionBash).mockResolvedValue({ success: true, stdout: '+new\n', stderr: '' });
  });

  it('are asked for with its name as one word', async () => {
    expect(await diffOf("it's $(rm x).md")).toBe('+new\n');
    expect(sessionBash).toHaveBeenCalledWith('a', {
      command: "git diff --no-ext-diff -- 'it'\\''s $(rm x).md'",
      cwd: '/work',
      timeout: 5000,
    });
  });

  it('are not asked for where the name could run a command', async () => {
    useMachine('win32');
    expect(await diffOf('a&calc&.txt')).toBeNull();
    expect(sessionBash).not.toHaveBeenCalled();
    expect(await diffOf('a.txt')).toBe('+new\n');
  });
});
