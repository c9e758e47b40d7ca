// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { STREAM_READ_STALL_TIMEOUT_MS } from '@/files/stream/relayFile';
import { openWithOs } from '@/platform/openWithOs';
import { saveUriFile } from './saveFile';

vi.mock('@/platform/openWithOs', () => ({ openWithOs: vi.fn() }));

const request = { uri: 'https://a.example/c.png', fileName: 'c.png' };

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('opens a file in the browser when the app may not read it, and does not report it as saved', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  expect(await saveUriFile(request)).toMatchObject({ ok: false });
  expect(openWithOs).toHaveBeenCalledExactlyOnceWith(request.uri);
});

it('fails when a download stalls', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => new Response(new ReadableStream()));
  const saved = saveUriFile(request);
  await vi.advanceTimersByTimeAsync(STREAM_READ_STALL_TIMEOUT_MS);
  expect(await saved).toMatchObject({ ok: false, message: expect.stringContaining('timed out') });
});
