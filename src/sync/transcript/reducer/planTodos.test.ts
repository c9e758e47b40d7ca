import { expect, test } from 'vitest';
import { createReducer, reducer } from './messageReducer';
import { activeTodos, completedPage, latestTodosFromMessages } from './planTodos';
import type { PlanItem } from './reducerTypes';
import { agent, call, result } from './testRecords';

const steps = (count: number, status: PlanItem['status']): PlanItem[] =>
  Array.from({ length: count }, (_, index) => ({ id: `${index}`, content: 'x', status }));

test('the newest plan call that says something counts, and ids that the agent left out are made up', () => {
  const plan = (id: string, at: number, input: object) => [
    agent(`${id}-call`, at, call(id, { name: ' TodoWrite ', input })),
    agent(`${id}-result`, at, result(id)),
  ];
  const { messages } = reducer(createReducer(), [
    ...plan('a', 1, { items: [{ task: ' ' }, { task: 'Sow', status: ' Done ' }] }),
    // The empty list wins over the full one.
    ...plan('b', 2, { todos: [], items: [{ task: 'Later' }] }),
    agent('c-call', 3, call('c', { name: 'TodoWrite', input: { todos: [{ task: 'Not yet stored' }] } })),
  ]);
  expect(latestTodosFromMessages(messages)).toEqual([
    { id: expect.stringMatching(/^plan-.+-1$/), content: 'Sow', status: 'completed', priority: 'medium' },
  ]);
});

test('finished steps come in pages, and a plan that is all done has nothing left', () => {
  const todos = [...steps(120, 'completed'), ...steps(1, 'pending')];
  const page = (offset?: number) => {
    const { rows, total, nextOffset } = completedPage(todos, offset);
    return [rows.length, total, nextOffset];
  };
  expect([page(), page(100), page(500)]).toEqual([
    [50, 120, 50],
    [20, 120, null],
    [0, 120, null],
  ]);
  expect([activeTodos(todos)?.length, activeTodos(steps(2, 'completed')), activeTodos(null)]).toEqual([
    1,
    [],
    null,
  ]);
});
