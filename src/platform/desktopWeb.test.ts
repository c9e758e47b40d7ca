/*
 * Checks the detection of desktop browsers against faked globals, with a user agent and a touch
 * count for each case.
 */
import { afterEach, expect, test, vi } from 'vitest';

// The module detects once, while it loads. Without the reset, later cases would get the first
// one's cached answer.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.resetModules();
});

test.each([
  ['a desktop browser', true, 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Safari/605.1.15', 0],
  ['a laptop with a touch screen', true, 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/140', 10],
  ['a tablet that asks for desktop pages', false, 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', 5],
  ['a phone', false, 'Mozilla/5.0 (Linux; Android 16; K) Chrome/140 Mobile Safari/537.36', 5],
])('%s: %s', async (_device, expected, userAgent, maxTouchPoints) => {
  vi.stubGlobal('document', {});
  vi.stubGlobal('navigator', { userAgent, maxTouchPoints });
  const { isDesktopWeb } = await import('./desktopWeb');
  expect(isDesktopWeb()).toBe(expected);
});
