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
  { name: 'at once', delaysMs: [0], sent: [['clock']] },
  { name: 'late, after which another device has chosen', delaysMs: [20_000, 0], sent: [['weather']] },
  { name: 'late each time', delaysMs: [20_000, 20_000], sent: [] },
])('the choice that the session reports $name is sent back as $sent', async ({ delaysMs, sent }) => {
  const choices = ['clock', 'weather'];
  const chosen: unknown[] = [];
  vi.spyOn(apiSocket, 'sessionRPC').mockImplementation(async (_session, method, params) => {
    if (method === 'set-session-mcp-servers') return chosen.push(params?.serverIds);
    const activeServerIds = [choices.shift()];
    await new Promise((resolve) => setTimeout(resolve, delaysMs.shift()));
    return { success: true, allServers: servers, activeServerIds };
  });
  const hook = drawHook(() => useSessionMcpControls('a', 'm'));
  await act(() => vi.advanceTimersByTimeAsync(44_000));
  expect(chosen).toEqual(sent);
  expect(hook.now().activeCount).toBe(1);
});
