// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DaemonBootSnapshot } from '@/sync/socket/daemonBootStatus';
import { drawHook } from '@/utils/drawHook.fixture';
import { DAEMON_CONNECT_TIMEOUT_MS, useDaemonBoot } from './useDaemonBoot';

const host = vi.hoisted(() => ({
  inside: true,
  emit: (_snapshot: DaemonBootSnapshot) => {},
  end: vi.fn(),
  retry: vi.fn(async () => ({ phase: 'starting' })),
}));
vi.mock('@/utils/tauri', () => ({ isTauri: () => host.inside }));
vi.mock('@/sync/socket/daemonBootStatus', () => ({
  retryLocalDaemon: host.retry,
  subscribeDaemonBootStatus: async (listener: typeof host.emit) => {
    host.emit = listener;
    return host.end;
  },
}));

const timeOut = () => act(() => vi.advanceTimersByTimeAsync(DAEMON_CONNECT_TIMEOUT_MS));

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  host.inside = true;
});
afterEach(() => vi.useRealTimers());

test('a slow start is reported as failed once, and two presses start a single retry', async () => {
  const { results } = drawHook(useDaemonBoot);
  await timeOut();
  const failed = results.at(-1);
  expect(failed?.failure?.kind).toBe('connect-timeout');

  await act(async () => [failed?.retry(), failed?.retry()]);
  await timeOut();
  expect(host.retry).toHaveBeenCalledOnce();
  expect(results.at(-1)).toMatchObject({ failure: null, retrying: false });
});

test("the time limit does not replace the host's own diagnosis", async () => {
  const { results } = drawHook(useDaemonBoot);
  act(() => host.emit({ phase: 'failed', kind: 'binary-not-found', detail: '' }));
  await timeOut();
  expect(results.at(-1)?.failure?.kind).toBe('binary-not-found');
});

test('a screen that closes before the host has answered still stops listening', async () => {
  drawHook(useDaemonBoot).unmount();
  await timeOut();
  expect(host.end).toHaveBeenCalledOnce();
});

test('a phone waits without a time limit', async () => {
  host.inside = false;
  const { results } = drawHook(useDaemonBoot);
  await timeOut();
  expect(results.at(-1)?.failure).toBeNull();
});
