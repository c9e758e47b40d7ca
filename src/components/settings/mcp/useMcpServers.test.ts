// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import type { McpServer } from '@/sync/ops/mcpServers';
import { drawHook } from '@/utils/drawHook.fixture';
import { useMcpServers } from './useMcpServers';

const lists = manualCalls<[string], { servers: Partial<McpServer>[] }>();
vi.mock('@/sync/ops/mcpServers', () => ({
  machineListMCPServersStrict: (id: string) => lists.call(id),
}));

const GITHUB = { id: 'github', name: 'of a' };

test("no machine's servers stand under another, and the last list is there at once when the page opens again", async () => {
  const open = (machineId: string) => () => useMcpServers(machineId);
  const page = drawHook(open('a'));
  const shown = () => page.now().list.data;
  await lists.answer(0, { servers: [GITHUB] });
  expect(shown()).toEqual([GITHUB]);

  page.draw(open('b'));
  expect(shown()).toBeUndefined();
  await lists.fail(1, new Error('offline'));
  expect(shown()).toBeUndefined();

  page.unmount();
  const again = drawHook(open('a'));
  expect(again.now().list.data).toEqual([GITHUB]);
  await act(async () => {});
  expect(lists.calls.map(({ args }) => args)).toEqual([['a'], ['b'], ['a']]);
});
