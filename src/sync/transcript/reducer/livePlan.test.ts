/*
 * Checks how the current plan and token usage are derived, first through the plan helpers alone
 * and then through the reducer. The reducer cases pass one state through several calls, so each
 * step builds on the last, and records are fed out of order to show that their time decides, not
 * their arrival.
 */
import { expect, test } from 'vitest';
import { mergeLivePlan, normalizeTodosForState } from './livePlan';
import { createReducer, reducer } from './messageReducer';
import type { PlanItem } from './reducerTypes';
import { agent, call, event, result } from './testRecords.fixture';

const item = (id: string, status: PlanItem['status'] = 'pending'): PlanItem => ({ id, content: id, status });

test('agents write their plans in many ways', () => {
  expect(
    normalizeTodosForState([
      { content: 'a', status: ' Done ' },
      { content: ' ' },
      'not an item',
      { title: 'b', priority: 'high', id: 'own', thread_id: 't' },
      { content: 7, step: 'c', status: 'in-progress' },
      { text: 'd', status: 'odd', done: true },
    ]),
  ).toEqual([
    { id: 'todo-0', content: 'a', status: 'completed', priority: 'medium' },
    { id: 'own', content: 'b', status: 'pending', priority: 'high', thread_id: 't' },
    { id: 'todo-4', content: 'c', status: 'in_progress', priority: 'medium' },
    { id: 'todo-5', content: 'd', status: 'completed', priority: 'medium' },
  ]);
});

test('finished items stay in the plan when the agent drops them, and so does the count of those not listed', () => {
  // Of 5 finished items 2 are listed, so 3 are known by count alone. "y" is reopened and "x" is
  // carried over, giving 3 + 1 = 4 finished and 3 + 3 = 6 in total. The pending "gone" is dropped.
  const previous = {
    todos: [item('x', 'completed'), item('y', 'completed'), item('gone')],
    timestamp: 1,
    completedCount: 5,
  };
  expect(mergeLivePlan(previous, [item('new'), item('y')], 2)).toEqual({
    todos: [item('new'), item('y'), item('x', 'completed')],
    timestamp: 2,
    completedCount: 4,
    totalCount: 6,
    countsStale: true,
  });
});

test('the latest finished plan call determines the plan; blank items leave it and an empty list clears it', () => {
  const state = createReducer();
  const plan = (id: string, at: number, todos: unknown) => {
    const planCall = call(id, { name: ' TodoWrite ', input: { todos } });
    reducer(state, [agent(`${id}-call`, at, planCall), agent(`${id}-result`, at, result(id))]);
    return state.latestTodos?.todos.map(({ content }) => content);
  };
  expect(plan('second', 20, [{ content: 'b' }])).toEqual(['b']);
  // This call is dated 10, before the plan from 20, so it changes nothing.
  expect(plan('first', 10, [{ content: 'a' }])).toEqual(['b']);
  expect(plan('blank', 30, [{ content: ' ' }])).toEqual(['b']);
  expect(plan('empty', 40, [])).toEqual([]);
});

test('the usage is that of the latest record, until the context is emptied', () => {
  const state = createReducer();
  const usage = (id: string, at: number, input_tokens: number) =>
    reducer(state, [
      { ...agent(id, at), usage: { input_tokens, output_tokens: 2, cache_read_input_tokens: 3 } },
    ]).usage;
  const empty = { inputTokens: 0, outputTokens: 0, cacheCreation: 0, cacheRead: 0, contextSize: 0 };
  const latest = { inputTokens: 10, outputTokens: 2, cacheCreation: 0, cacheRead: 3, contextSize: 13 };
  expect(usage('a', 20, 10)).toEqual(latest);
  expect(usage('older', 10, 99)).toEqual(latest);

  const compaction = { type: 'message', message: 'Compaction completed' } as const;
  expect(reducer(state, [event('older-event', 15, compaction)]).usage).toEqual(latest);
  // The compaction shares the time 20 with the latest usage and still empties it.
  expect(reducer(state, [event('b', 20, compaction)]).usage).toEqual(empty);
  // Usage must be strictly later than the compaction to count: 20 is ignored, 21 is taken.
  expect(usage('c', 20, 99)).toEqual(empty);
  expect(usage('d', 21, 10)).toEqual(latest);
});
