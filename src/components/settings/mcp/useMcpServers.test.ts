// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import type { McpServer } from '@/sync/ops/mcpServers';
import { drawHook } from '@/utils/drawHook.fixture';
import { useMcpServers } from './useMcpServers';

const lists = manualCalls<[string], { servers: Partial<McpServer>[] }>();
vi.spyOn(apiSocket, 'machineRPC').mockImplementation((id) => lists.call(id));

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
