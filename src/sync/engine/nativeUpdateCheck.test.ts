import { afterEach, expect, test, vi } from 'vitest';
import { checkNativeUpdate } from './nativeUpdateCheck';

vi.mock('@/platform/runningApp', async (original) => ({
  ...(await original<typeof import('@/platform/runningApp')>()),
  platformName: () => 'android',
  applicationId: () => 'org.example.app',
}));
afterEach(() => vi.unstubAllGlobals());

test.each([
  ['answers', async () => Response.json({}), true],
  ['refuses', async () => Response.json({}, { status: 500 }), false],
  ['cannot be reached', () => Promise.reject(new TypeError('Network request failed')), false],
])('the check reports when the server %s', async (_, fetch, isKnown) => {
  vi.stubGlobal('fetch', fetch);
  expect(await checkNativeUpdate('https://one.example')).toBe(isKnown);
});
