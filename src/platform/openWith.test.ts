import { beforeEach, expect, it, vi } from 'vitest';
import {
  applyCachedOpenWithIcons,
  loadOpenWithApplicationsForTarget,
  openWithCacheKey,
  prefetchOpenWithIcons,
  revealInFileManager,
} from './openWith';

const host = vi.hoisted(() => ({ inside: true, command: vi.fn() }));
vi.mock('./desktopHost', () => ({
  insideDesktopHost: () => host.inside,
  invokeDesktopHost: async (name: string, args: unknown) =>
    name === 'frontend_log' ? null : host.command(name, args),
}));

const application = (name: string) => ({ path: `/${name}`, name });

beforeEach(() => {
  host.inside = true;
  host.command.mockReset();
});

it.each([
  ['report.PDF?x=1.2#top', 'ext:pdf'],
  ['Makefile', 'ext:makefile'],
  ['/src/C#/logo.png', 'ext:png'],
  ['/a/b.', 'path:/a/b.'],
])('keys %s as %s', (path, key) => {
  expect(openWithCacheKey(path)).toBe(key);
});

it('requests the applications once for each extension, and again only after a failure', async () => {
  const list = [application('Viewer')];
  host.command.mockRejectedValueOnce(new Error('busy')).mockResolvedValue(list);
  const load = (path: string) => loadOpenWithApplicationsForTarget(path, 'test');
  const failed = await Promise.allSettled([load('a.pdf'), load('b.PDF')]);
  expect(failed.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect([await load('a.pdf'), await load('c.pdf')]).toEqual([list, list]);
  expect(host.command).toHaveBeenCalledTimes(2);
});

it('never requests an icon twice, whether it came, was missing or failed', async () => {
  const [a, b, c] = [application('a'), application('b'), application('c')];
  host.command.mockResolvedValueOnce({ '/a': 'icon' }).mockRejectedValue(new Error('busy'));
  await Promise.all([prefetchOpenWithIcons([a, b], 'test'), prefetchOpenWithIcons([b, a], 'test')]);
  expect(await prefetchOpenWithIcons([a, b, c], 'test')).toEqual({});
  await prefetchOpenWithIcons([a, b, c], 'test');
  expect(host.command.mock.calls.map(([, { appPaths }]) => appPaths)).toEqual([['/a', '/b'], ['/c']]);
  expect(applyCachedOpenWithIcons([a, b])).toEqual([{ ...a, icon: 'icon' }, b]);
});

it('passes on a failure to reveal, and does nothing outside the host', async () => {
  host.command.mockRejectedValue(new Error('gone'));
  await expect(revealInFileManager('/a')).rejects.toThrow('gone');
  host.inside = false;
  await expect(revealInFileManager('/a')).resolves.toBeUndefined();
});
