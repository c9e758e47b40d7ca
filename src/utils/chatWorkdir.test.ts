/*
 * Checks which directory a build's chats use, which directories are grouped with it, and how
 * differently written paths come to one key.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { chatWorkdirFor, normalizeWorkdirKey } from './chatWorkdir';

afterEach(() => vi.unstubAllEnvs());

test.each([
  ['', '~/.norvo/chat', ['~/.norvo/chat', '~']],
  ['tulv', '~/.norvo-tulv/chat', ['~/.norvo-tulv/chat', '~/.norvo/chat', '~/.norvo-grell/chat', '~']],
])('the build "%s" chats in %s and groups %j', async (variant, workdir, keys) => {
  // The module works out its directory and group keys while it loads, so it has to be loaded anew
  // after the variant is set.
  vi.resetModules();
  vi.stubEnv('NORVO_BUILD_VARIANT', variant);
  const { CHAT_WORKDIR, isChatGroupKey } = await import('./chatWorkdir');
  expect(CHAT_WORKDIR).toBe(workdir);
  expect(isChatGroupKey(workdir.replaceAll('/', '\\').toUpperCase())).toBe(true);
  // The expected keys come first, so the filtered list keeps their order; the `Set` drops repeats,
  // and the empty key must not pass.
  const candidates = ['', ...new Set([...keys, '~/.norvo-grell/chat', '~/.norvo-orlet/chat', '~/work'])];
  expect(candidates.filter(isChatGroupKey)).toEqual(keys);
});

test('a developer’s profile has a directory of its own', () => {
  expect([chatWorkdirFor(' Tulv ', 'Ada'), chatWorkdirFor(null, 'ada')]).toEqual([
    '~/.norvo-dev-tulv/ada/chat',
    '~/.norvo-dev/ada/chat',
  ]);
});

test.each([
  ['  ', '/home/ada', ''],
  ['/home/ada/.norvo/chat/', '/home/ada', '~/.norvo/chat'],
  ['~/.norvo/chat', '/home/ada', '~/.norvo/chat'],
  ['C:\\work\\', null, 'C:\\work'],
])('the key of "%s" in the home %s is "%s"', (path, homeDir, key) => {
  expect(normalizeWorkdirKey(path, homeDir)).toBe(key);
});
