import { afterEach, expect, test, vi } from 'vitest';
import { isLinuxOS, isMacOS, isWindowsOS } from './tauri';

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
