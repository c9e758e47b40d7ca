// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DaemonBootSnapshot } from '@/sync/socket/daemonBootStatus';
import { drawHook } from '@/utils/drawHook.fixture';
import { DAEMON_CONNECT_TIMEOUT_MS, useDaemonBoot } from './useDaemonBoot';

const host = vi.hoisted(() => ({
  inside: true,
  tell: (_snapshot: DaemonBootSnapshot) => {},
  end: vi.fn(),
  retry: vi.fn(async () => ({ phase: 'starting' })),
}));
vi.mock('@/utils/tauri', () => ({ isTauri: () => host.inside }));
vi.mock('@/sync/socket/daemonBootStatus', () => ({
  retryLocalDaemon: host.retry,
  subscribeDaemonBootStatus: async (listener: typeof host.tell) => {
    host.tell = listener;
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

test('a start that takes too long is a failure once; two presses start one retry', async () => {
  const { results } = drawHook(useDaemonBoot);
  await timeOut();
  const failed = results.at(-1);
  expect(failed?.failure?.kind).toBe('connect-timeout');

  await act(async () => [failed?.retry(), failed?.retry()]);
  await timeOut();
  expect(host.retry).toHaveBeenCalledOnce();
  expect(results.at(-1)).toMatchObject({ failure: null, retrying: false });
});

test("the host's own diagnosis outlasts the time limit", async () => {
  const { results } = drawHook(useDaemonBoot);
  act(() => host.tell({ phase: 'failed', kind: 'binary-not-found', detail: '' }));
  await timeOut();
  expect(results.at(-1)?.failure?.kind).toBe('binary-not-found');
});

test('a screen that closes before the host has answered stops listening all the same', async () => {
  drawHook(useDaemonBoot).unmount();
  await timeOut();
  expect(host.end).toHaveBeenCalledOnce();
});

test('a phone waits without limit', async () => {
  host.inside = false;
  const { results } = drawHook(useDaemonBoot);
  await timeOut();
  expect(results.at(-1)?.failure).toBeNull();
});
