/** Which steps of an agent's plan are left, and the finished ones in pages. */
import type { PlanItem } from './reducerTypes';

/** Null without a plan; empty when all of it is done. */
export function activeTodos(todos: readonly PlanItem[] | null): PlanItem[] | null {
  return todos?.filter(({ status }) => status !== 'completed') ?? null;
}

export function completedPage(todos: readonly PlanItem[], offset = 0, limit = 50) {
  const completed = todos.filter(({ status }) => status === 'completed');
  const end = offset + limit;
  return {
    rows: completed.slice(offset, end),
    total: completed.length,
    nextOffset: end < completed.length ? end : null,
  };
}
