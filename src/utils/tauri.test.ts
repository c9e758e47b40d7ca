import { afterEach, expect, test, vi } from 'vitest';
import { log } from './debugLog';
import { frontendLog, isLinuxOS, isMacOS, isWindowsOS } from './tauri';

afterEach(() => vi.unstubAllGlobals());

test.each([
  [{ platform: 'MacIntel' }, ['mac']],
  [{ userAgent: 'Host/1.0 Darwin/24.0' }, ['mac']],
  [{ userAgentData: { platform: 'darwin' } }, ['mac']],
  [{ platform: 'Win32', userAgent: 'like Mac, Darwin' }, ['windows']],
  [{ userAgent: 'X11' }, ['linux']],
  [{ platform: 'Linux armv8l', userAgent: 'Android 15' }, []],
  [undefined, []],
])('the navigator %j names the systems %j', (navigator, systems) => {
  vi.stubGlobal('navigator', navigator);
  expect([isMacOS() && 'mac', isWindowsOS() && 'windows', isLinuxOS() && 'linux'].filter(Boolean)).toEqual(
    systems,
  );
});

test.each([
  [
    'title=a.example/reset?token=hunter2 url=https://a.example?x',
    'title=a.example/reset url=https://a.example',
  ],
  ['"norvo://sign-in#hunter2" failed: why? #1', '"norvo://sign-in" failed: why? #1'],
  ['at https://a.example:1/?a=1&b=/x?c and http://b.example', 'at https://a.example:1/ and http://b.example'],
])('an address is logged without what may hold a token: %s', (text, logged) => {
  frontendLog(text);
  expect(log.getLogs().at(-1)?.replace(/^\S+ /, '')).toBe(logged);
});
