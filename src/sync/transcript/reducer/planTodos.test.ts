/*
 * Splits a plan of 120 finished steps and one open step into what is left and pages of what is
 * done.
 */
import { expect, test } from 'vitest';
import { activeTodos, completedPage } from './planTodos';
import type { PlanItem } from './reducerTypes';

const steps = (count: number, status: PlanItem['status']): PlanItem[] =>
  Array.from({ length: count }, (_, index) => ({ id: `${index}`, content: 'x', status }));

test('finished steps come in pages, and a plan that is all done has nothing left', () => {
  const todos = [...steps(120, 'completed'), ...steps(1, 'pending')];
  const page = (offset?: number) => {
    const { rows, total, nextOffset } = completedPage(todos, offset);
    return [rows.length, total, nextOffset];
  };
  // The default limit is 50. From offset 100 a page would end at 150, past the 120, so no offset
  // follows.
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
