// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { type BackgroundWorkItem, normalizeBackgroundWorkItem, workItemRunId } from '@/sync/ops/workItems';
import { drawHook } from '@/utils/drawHook.fixture';
import { useWorkItems } from './useWorkItems';
import { workItemElapsed } from './workItemRowTexts';

const machine = vi.hoisted(() => ({ machineListWorkItems: vi.fn() }));
vi.mock('@/sync/ops/workItems', async (original) => ({ ...(await original<object>()), ...machine }));

const work = (fields: Partial<BackgroundWorkItem>) => normalizeBackgroundWorkItem({ id: 'a', ...fields });
const notice = (payload: unknown) => apiSocket.dispatchLocalMessage('background-task-update', payload);
const pass = (ms: number) => act(async () => vi.advanceTimersByTime(ms));

let lists: ReturnType<typeof manualCalls<unknown[], BackgroundWorkItem[]>>;

beforeEach(() => {
  vi.useFakeTimers();
  lists = manualCalls();
  machine.machineListWorkItems.mockImplementation(lists.call);
});
afterEach(() => vi.useRealTimers());

test('several notices for its own conversation cause one load, and the same answer changes nothing', async () => {
  const hook = drawHook(() => useWorkItems('m', 's', { pollMs: 0 }));
  await lists.answer(0, [work({})]);
  const { workItems } = hook.now();
  expect(workItems).toHaveLength(1);

  for (let count = 0; count < 10; count += 1) {
    notice({ session_id: 's' });
    await pass(50);
  }
  notice({ sessionId: 'other' });
  notice(null);
  await pass(699);
  expect(lists.calls).toHaveLength(1);
  await pass(1);
  expect(lists.calls).toHaveLength(2);
  await lists.answer(1, [work({})]);
  expect(hook.now().workItems).toBe(workItems);
  await pass(60_000);
  expect(lists.calls).toHaveLength(2);
});

test('polls and notices during a slow load wait for it, and then cause one more', async () => {
  const hook = drawHook(() => useWorkItems('m', 's'));
  await pass(10_000);
  notice({ sessionId: 's' });
  await pass(15_000);
  expect(lists.calls).toHaveLength(1);
  expect(hook.now()).toMatchObject({ workItems: [], loadedOnce: false });
  await lists.answer(0, [work({})]);
  expect(hook.now()).toMatchObject({ workItems: [{ id: 'a' }], loadedOnce: true });
  await pass(750);
  expect(lists.calls).toHaveLength(2);
});

test('another machine starts with an empty list, and a late answer of the first one is dropped', async () => {
  const hook = drawHook(() => useWorkItems('m', 's'));
  await lists.answer(0, [work({})]);
  await pass(10_000);
  expect(lists.calls).toHaveLength(2);
  hook.draw(() => useWorkItems('n', 's'));
  expect(hook.now()).toMatchObject({ workItems: [], loading: true });
  await lists.answer(1, [work({ id: 'of m' })]);
  expect(hook.now().workItems).toEqual([]);
  await lists.answer(2, [work({ id: 'of n' })]);
  expect(hook.now().workItems).toMatchObject([{ id: 'of n' }]);
  hook.draw(() => useWorkItems(''));
  expect(hook.now()).toMatchObject({ workItems: [], loading: false });
});

const TEN = '2030-01-01T10:00:00Z';

test.each([
  [{ status: 'running' }, '2030-01-01T10:00:59Z', '<1m'],
  [{ status: 'completed', updatedAt: '2030-01-01T11:05:00Z' }, '2030-01-02T00:00:00Z', '1h 5m'],
  [{ createdAt: 'yesterday' }, TEN, ''],
] as const)('%j at %s has taken %j', (fields, now, text) => {
  expect(workItemElapsed(work({ createdAt: TEN, ...fields }), Date.parse(now))).toBe(text);
});

test.each([
  [{ method: 'stop-run', params: { runId: 'r' } }, 'r'],
  [{ method: 'stop-run' }, 'a'],
  [{ method: 'kill' }, null],
])('work with the stop action %j is stopped as run %j', (stopAction, runId) => {
  expect(workItemRunId(work({ stopAction }))).toBe(runId);
});
