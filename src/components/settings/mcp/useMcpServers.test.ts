// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import type { McpServer } from '@/sync/ops/mcpServers';
import { drawHook } from '@/utils/drawHook.fixture';
import { UnansweredChange } from '@/utils/rpcError';
import { EMPTY_MCP_FIELDS } from './mcpServerForm';
import { useMcpServers } from './useMcpServers';

const lists = manualCalls<[string], { servers: Partial<McpServer>[] }>();
const ask = vi.spyOn(apiSocket, 'machineRPC');
beforeEach(() => void ask.mockImplementation((id) => lists.call(id)));

/** The call follows the render that needs it. */
const called = () => act(async () => {});

const GITHUB = { id: 'github', name: 'of a' };

test('servers are never shown for another machine, and the last list is shown at once when the page opens again', async () => {
  const open = (machineId: string) => () => useMcpServers(machineId);
  const page = drawHook(open('a'));
  const shown = () => page.now().list.data;
  await called();
  await lists.answer(0, { servers: [GITHUB] });
  expect(shown()).toMatchObject([GITHUB]);

  page.draw(open('b'));
  expect(shown()).toBeUndefined();
  await called();
  await lists.fail(1, new Error('offline'));
  expect(shown()).toBeUndefined();

  page.unmount();
  const again = drawHook(open('a'));
  expect(again.now().list.data).toMatchObject([GITHUB]);
  await called();
  expect(lists.calls.map(({ args }) => args)).toEqual([['a'], ['b'], ['a']]);
});

test('a server that the machine adds without an answer is there once, until the user presses again', async () => {
  const added = new Set<unknown>();
  let isSlow = true;
  ask.mockImplementation(async (_machine, method, params) => {
    if (method !== 'add-mcp-server') return { success: true, servers: [...added].map((id) => ({ id })) };
    if (!isSlow) added.add(params.id);
    throw new UnansweredChange('operation has timed out');
  });
  vi.useFakeTimers();
  const page = drawHook(() => useMcpServers('c'));
  const fields = { ...EMPTY_MCP_FIELDS, name: 'Notes', command: 'notes' };
  const add = () =>
    act(async () => {
      const outcome = page.now().add(fields);
      await vi.runAllTimersAsync();
      return outcome;
    });
  expect(await add()).toMatch('this may have gone through all the same');

  isSlow = false;
  expect(await add()).toBeNull();
  expect([...added]).toEqual(['notes']);

  await add();
  expect([...added]).toEqual(['notes', 'notes-2']);
  vi.useRealTimers();
});
