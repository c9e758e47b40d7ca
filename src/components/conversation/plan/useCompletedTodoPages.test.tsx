// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import type { PlanItem } from '@/sync/transcript/reducer/reducerTypes';
import { drawHook } from '@/utils/drawHook.fixture';
import { useCompletedTodoPages } from './useCompletedTodoPages';

const done = (count: number, from = 0): PlanItem[] =>
  Array.from({ length: count }, (_, index) => ({
    id: `${from + index}`,
    content: `Step ${from + index}`,
    status: 'completed',
  }));

const page = (plan: object) => ({ success: true, plan });
const first = page({ todos: done(50), completedNextOffset: 50, planRevision: 7, completedCount: 60 });

let machine: ReturnType<typeof manualCalls<[string, string, unknown], unknown>>;

beforeEach(() => {
  machine = manualCalls();
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(machine.call);
  describePlan('m', 1);
});

/** A conversation whose machine has reported a plan with 60 completed steps. */
function describePlan(machineId: string | undefined, timestamp: number): void {
  const { applySessions, applySessionMessagesLocal } = storage.getState();
  applySessions([sessionRow({ metadata: { path: '/', host: 'h', machineId } })]);
  applySessionMessagesLocal('a', [], false, {
    source: 'network',
    isFirstPage: true,
    plan: { todos: done(60), timestamp, sourceEntryId: 'entry' },
  });
}

const drawPages = () => {
  const hook = drawHook(() => useCompletedTodoPages('a'));
  return { ...hook, more: () => act(async () => hook.now().loadMore()) };
};

test('pages follow each other by the revision of the plan, one request at a time', async () => {
  const { now, more } = drawPages();
  expect(now()).toMatchObject({ rows: [], count: 60, nextOffset: 0 });
  await more();
  await more();
  expect(machine.calls).toHaveLength(1);
  await machine.answer(0, first);
  await more();
  expect(machine.calls[1]?.args[2]).toMatchObject({
    completedOffset: 50,
    completedLimit: 50,
    planRevision: 7,
  });
  await machine.answer(1, page({ todos: done(10, 50), planRevision: 7, completedCount: 60 }));
  expect(now()).toMatchObject({ nextOffset: null, loading: false });
  expect(now().rows).toHaveLength(60);
});

test('a plan that changed between two pages reloads from the start; other failures keep the loaded pages', async () => {
  const { now, more } = drawPages();
  await more();
  await machine.answer(0, first);
  await more();
  await machine.answer(1, { success: false });
  expect(now()).toMatchObject({ error: new Error('History unavailable'), nextOffset: 50 });
  expect(now().rows).toHaveLength(50);
  await more();
  await machine.answer(2, { success: false, error: 'PLAN_REVISION_CHANGED' });
  expect(now()).toMatchObject({ rows: [], nextOffset: 0 });
  await more();
  expect(machine.calls[3]?.args[2]).not.toHaveProperty('planRevision');
});

test('if the machine does not support pages, they are taken from the loaded plan', async () => {
  const { now, more } = drawPages();
  await more();
  await machine.answer(0, page({ todos: done(60) }));
  expect(now()).toMatchObject({ count: 60, nextOffset: 50 });

  act(() => describePlan(undefined, 2));
  await more();
  await more();
  expect(machine.calls).toHaveLength(1);
  expect(now().rows).toHaveLength(60);
});

test('a change of the conversation drops its pages at once, including one that is still loading', async () => {
  const { now, more, results } = drawPages();
  await more();
  await machine.answer(0, first);
  await more();
  const { scope } = now();
  const seen = results.length;
  act(() => storage.getState().updateSessionRuntimeEffort('a', 'high'));
  await machine.answer(1, first);
  expect(now().scope).not.toBe(scope);
  expect(results.slice(seen).every(({ rows, loading }) => rows.length === 0 && !loading)).toBe(true);
});
