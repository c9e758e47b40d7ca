// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { drawHook } from '@/utils/drawHook.fixture';
import { useSessionMcpControls } from './useSessionMcpControls';

const servers = ['clock', 'weather'].map((id) => ({ id, name: id, enabled: true, toolNamePrefix: id }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  { name: 'on a slow line', choices: ['clock', 'clock'], sent: ['clock'] },
  { name: 'after another device has chosen', choices: ['clock', 'weather'], sent: ['weather'] },
])('the session is sent its latest choice, also $name', async ({ choices, sent }) => {
  const chosen: unknown[] = [];
  vi.spyOn(apiSocket, 'sessionRPC').mockImplementation(async (_session, method, params) => {
    if (method === 'set-session-mcp-servers') return chosen.push(params?.serverIds);
    const activeServerIds = [choices.shift()];
    await new Promise((resolve) => setTimeout(resolve, 3000));
    return { success: true, allServers: servers, activeServerIds };
  });
  const hook = drawHook(() => useSessionMcpControls('a', 'm'));
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(chosen).toEqual([sent]);
  expect(hook.now().activeCount).toBe(1);
});
