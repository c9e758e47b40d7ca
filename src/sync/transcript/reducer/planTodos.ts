/** Reads an agent's plan out of display messages, and turns its finished steps into pages. */
import { isPlanToolName, planItem, planItemsFromInput } from './livePlan';
import type { DisplayMessage, PlanItem } from './reducerTypes';

/** The newest plan; calls that say nothing are passed over. */
export function latestTodosFromMessages(messages: readonly DisplayMessage[]): PlanItem[] | null {
  for (let index = messages.length - 1; index >= 0; index -= 1) {
    const message = messages[index];
    const todos = message ? todosFromMessageTool(message) : null;
    if (todos) return todos;
  }
  return null;
}

export function todosFromMessageTool(message: DisplayMessage): PlanItem[] | null {
  if (message.kind !== 'tool-call') return null;
  const { state, name, input } = message.tool;
  if (state !== 'completed' || !isPlanToolName(name)) return null;
  return normalizeTodos(planItemsFromInput(input), message.id);
}

export function normalizeTodos(items: unknown, messageId: string): PlanItem[] | null {
  if (!Array.isArray(items)) return null;
  const todos = items.flatMap((item, index) => planItem(item, `plan-${messageId}-${index}`) ?? []);
  return todos.length > 0 ? todos : null;
}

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
