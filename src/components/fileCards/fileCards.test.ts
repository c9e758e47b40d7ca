import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { isMenuItem } from '@/components/ui/menu/contextMenu';
import { Modal } from '@/modal';
import { localFileActions, openWithDefaultApplication } from '@/platform/localFileActions';
import { fileCardSubtitle } from './fileCardText';
import { buildLocalFileMenuEntries } from './localFileMenu';
import { resolveOutputFilePath } from './outputFiles';

const device = vi.hoisted(() => ({ kind: 'none', command: vi.fn(), share: vi.fn() }));
vi.mock('@/platform/desktopHost', () => ({
  desktopHostUrl: (token: string, scheme: string) => `${scheme}://${token}`,
  insideDesktopHost: () => device.kind === 'desktop',
  invokeDesktopHost: async (name: string, args: unknown) =>
    name === 'frontend_log' ? null : device.command(name, args),
}));
vi.mock('@/platform/androidHost', () => ({ hasEmbeddedAndroidDaemon: () => device.kind === 'android' }));
vi.mock('@/platform/norvoPhoneUse', () => ({
  norvoPhoneUseModule: () => ({ shareLocalFile: device.share }),
}));
vi.mock('@/platform/deviceFile', () => ({
  findDeviceFile: (path: string) => (path.includes('gone') ? null : { uri: `file://${path}`, size: 7 }),
}));
vi.mock('@/modal', () => ({ Modal: { alert: vi.fn() } }));
vi.mock('@/components/ui/toast/toast', () => ({ showToast: vi.fn() }));
vi.mock('@/utils/copyTextToClipboard', () => ({ copyTextToClipboard: vi.fn() }));

beforeEach(() => vi.resetAllMocks());

it.each([
  ['report.pdf', 1536, 'Document · PDF · 1.5 KB'],
  ['notes', undefined, 'File'],
  ['a.tar.GZ', 0, 'File · GZ · 0 B'],
  ['a.csv', 1023, 'Spreadsheet · CSV · 1023 B'],
  ['a.mp4', 1024 ** 5, 'Video · MP4 · 1024.0 TB'],
  ['a.constructor', -1, 'File · CONSTRUCTOR'],
])('describes %s of %s bytes', (name, bytes, subtitle) => {
  expect(fileCardSubtitle(name, bytes)).toBe(subtitle);
});

it.each([
  ['d:/a', '/work', '/home', 'd:/a'],
  ['\\\\nas\\a', '/work', '/home', '\\\\nas\\a'],
  ['~/a/b', '/work', 'C:\\Users\\me', 'C:\\Users\\me\\a\\b'],
  ['~/a', '/work', undefined, '/work/~/a'],
  ['./a', 'C:\\work\\', undefined, 'C:\\work/a'],
  ['a', undefined, '/home', null],
])('resolves %s in %s with the home %s', (path, workspace, home, absolute) => {
  expect(resolveOutputFilePath(path, workspace, home)).toBe(absolute);
});

describe('the menu of a local file', () => {
  const onPreview = vi.fn();
  const menuOn = (kind: string, target = '/a/b.c', applications = [{ path: '/Viewer', name: 'Viewer' }]) => {
    device.kind = kind;
    const entries = buildLocalFileMenuEntries({ target, onPreview, applications }, localFileActions());
    const choose = (wanted: string) =>
      entries
        .filter(isMenuItem)
        .find(({ key }) => key === wanted)
        ?.onSelect();
    return { keys: entries.map(({ key }) => key).join(' '), choose };
  };

  it('offers what the device can do', () => {
    expect(menuOn('none').keys).toBe('norvo-preview');
    expect(menuOn('android').keys).toBe('norvo-preview open-with share save-downloads copy-path');
    expect(menuOn('desktop').keys).toBe('default-app norvo-preview open-with sep-reveal reveal copy-path');
    expect(menuOn('desktop', '/a', []).keys).not.toContain('open-with');
  });

  it('opens the very file, or else its preview', async () => {
    device.command.mockRejectedValue(new Error('no application'));
    await menuOn('desktop', '/a/run.sh#1 50%.pdf').choose('default-app');
    expect(device.command).toHaveBeenCalledWith('open_url', { url: 'file:///a/run.sh%231 50%25.pdf' });
    expect(onPreview).toHaveBeenCalledWith('/a/run.sh#1 50%.pdf');
  });

  it.each([
    '/a/run.command',
    '/a/notes.pdf#1.exe',
    'C:\\Users\\me\\Setup.EXE. ',
    '/a/Notes.app/',
    '/a/build.sh',
  ])('only shows the program %s where it lies', async (target) => {
    expect(menuOn('desktop', target, []).keys).toBe('norvo-preview sep-reveal reveal copy-path');
    await openWithDefaultApplication(target);
    expect(device.command).toHaveBeenCalledExactlyOnceWith('reveal_in_folder', { path: target });
  });

  it('shows a file without an extension where it lies on macOS, which may run it', () => {
    const offers = (platform: string) => {
      vi.stubGlobal('navigator', { platform });
      return menuOn('desktop', '/a/tool').keys.includes('default-app');
    };
    onTestFinished(() => void vi.unstubAllGlobals());
    expect([offers('MacIntel'), offers('Linux x86_64')]).toEqual([false, true]);
  });

  it('shares a file of any kind, and reports what failed', async () => {
    const { choose } = menuOn('android');
    await choose('share');
    expect(device.share).toHaveBeenCalledWith('/a/b.c', '*/*');
    await choose('save-downloads');
    const words = 'NorvoPhoneUse.saveLocalFileToDownloads unavailable\n\n/a/b.c';
    expect(Modal.alert).toHaveBeenCalledExactlyOnceWith('Could not open the file', words);
  });
});

describe('where the app reads a local file', () => {
  const urlOn = async (kind: string, path: string) => {
    device.kind = kind;
    return (await localFileActions().localPreviewUrl(path))?.url ?? null;
  };

  it('is what the desktop host opens', async () => {
    const opened = { token: 't', size: 1, mime: 'a/b' };
    device.command.mockResolvedValueOnce(opened).mockResolvedValueOnce({ ...opened, scheme: 'other' });
    expect([await urlOn('desktop', '/a'), await urlOn('desktop', '/a')]).toEqual([
      'norvo-file://t',
      'other://t',
    ]);
    device.command.mockResolvedValueOnce({ error: 'gone' }).mockRejectedValueOnce(new Error('gone'));
    expect([await urlOn('desktop', '/a'), await urlOn('desktop', '/a')]).toEqual([null, null]);
  });

  it.each([
    ['/a.png', 'file:///a.png'],
    ['a.png', null],
    ['/a.pdf', null],
    ['/gone.png', null],
  ])('is, on a phone with an agent host, for %s: %s', async (path, url) => {
    expect(await urlOn('android', path)).toBe(url);
    expect(await urlOn('none', path)).toBeNull();
  });
});

it('opens no file on a device that has none', async () => {
  device.kind = 'none';
  await expect(openWithDefaultApplication('/a')).rejects.toThrow('No local file actions on this device');
});
