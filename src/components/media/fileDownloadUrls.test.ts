/*
 * Checks how ids end up in addresses and how long signed addresses are reused, by looking at the
 * requests that reach a mocked `authedFetch`. Each test starts with an empty cache and no recorded
 * calls.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { authedFetch } from '@/sync/api/authedFetch';
import { clearFileCacheScope } from '@/sync/cache/fileCacheStore';
import { getFileDownloadUrl, getImageDownloadUrl } from './fileDownloadUrls';

vi.mock('@/sync/api/authedFetch');
vi.mock('@/sync/server/serverConfig', async (original) => ({
  ...(await original()),
  requireServerUrl: () => 'https://server.example',
}));

const MINUTE = 60_000;
const requestedUrls = () => vi.mocked(authedFetch).mock.calls.map(([url]) => url);

beforeEach(() => {
  clearFileCacheScope();
  // Each answer is valid for 11 minutes from its request, one more than the limit for reuse.
  vi.mocked(authedFetch)
    .mockReset()
    .mockImplementation(async () =>
      Response.json({ url: 'https://files.example/1', expiresAt: Date.now() + 11 * MINUTE }),
    );
});

it("an id from a message can't change the address", async () => {
  await getFileDownloadUrl('../account?x=');
  await getImageDownloadUrl('a-1_b.c', 240);
  expect(requestedUrls()).toEqual([
    'https://server.example/v1/files/..%2Faccount%3Fx%3D/download',
    'https://server.example/v1/files/a-1_b.c/download?thumbnail=240',
  ]);
  for (const id of ['.', '..']) {
    await expect(getFileDownloadUrl(id)).rejects.toThrow('File not found');
    await expect(getImageDownloadUrl(id)).rejects.toThrow('File not found');
  }
  // The four refused calls failed before sending anything, so the count is still 2.
  expect(requestedUrls()).toHaveLength(2);
});

it('an address is reused until ten minutes before it expires, and only by the same account', async () => {
  vi.useFakeTimers();
  await getImageDownloadUrl('a');
  await getImageDownloadUrl('a');
  expect(requestedUrls()).toHaveLength(1);
  // Leaves 9 of the 11 minutes, which is below the limit of ten.
  vi.advanceTimersByTime(2 * MINUTE);
  await getImageDownloadUrl('a');
  expect(requestedUrls()).toHaveLength(2);
  // The second address is still fresh, so the third request comes from the cleared cache alone.
  clearFileCacheScope();
  await getImageDownloadUrl('a');
  expect(requestedUrls()).toHaveLength(3);
  vi.useRealTimers();
});
