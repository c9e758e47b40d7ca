/**
 * How todos are stored in the account's key-value store: each under a key of its own, and their order under another.
 */
import { z } from 'zod';
import { parseJson } from '@/utils/json';
import { listOf, optionalNumber } from '@/utils/lenient';
import type { TodoItem, TodoState } from '../account/todoState';

export const TODO_KEY_PREFIX = 'todo.';
export const TODO_INDEX_KEY = 'todo.index';

/** What was written under a key; without a value the key was deleted. */
export type StoredChange = { key: string; value?: string | null; version: number };

export const NO_TODOS: TodoState = {
  todos: new Map(),
  undoneOrder: [],
  doneOrder: [],
  versions: new Map(),
};

export const TodoOrderIndexSchema = z.looseObject({
  undoneOrder: listOf(z.string()),
  completedOrder: listOf(z.string()),
});

const LinkedSessionsSchema = z.record(z.string(), z.looseObject({ title: z.string(), linkedAt: z.number() }));

/** Fields that this app doesn't know stay in the record. */
const TodoItemSchema: z.ZodType<TodoItem> = z.looseObject({
  id: z.string().catch(''),
  title: z.string(),
  done: z.boolean().catch(false),
  createdAt: z.number().catch(0),
  updatedAt: z.number().catch(0),
  completedAt: optionalNumber,
  linkedSessions: LinkedSessionsSchema.catch(() => ({})),
});

export function getTodoKey(id: string): string {
  return TODO_KEY_PREFIX + id;
}

/**
 * Changes that are older than the current list are left out, in whatever order they arrive. One that can't be read
 * leaves the todo as it was, though its version is known from then on.
 */
export function foldTodoChanges(current: TodoState, changes: readonly StoredChange[]): TodoState {
  const todos = new Map(current.todos);
  const versions = new Map(current.versions);
  let { undoneOrder, doneOrder } = current;
  for (const { key, value, version } of changes) {
    if (!key.startsWith(TODO_KEY_PREFIX) || (versions.get(key) ?? version) > version) continue;
    versions.set(key, version);
    const id = key.slice(TODO_KEY_PREFIX.length);
    if (key === TODO_INDEX_KEY) {
      const { data: index } = TodoOrderIndexSchema.safeParse(parseJson(value));
      if (index) ({ undoneOrder, completedOrder: doneOrder } = index);
    } else if (id && value) {
      const { data: todo } = TodoItemSchema.safeParse(parseJson(value));
      // Its key names it, whatever the record says.
      if (todo) todos.set(id, { ...todo, id });
    } else {
      todos.delete(id);
    }
  }
  return { todos, undoneOrder, doneOrder, versions };
}

/** Devices that write at once may leave the order apart from the todos, and a change may bring one before the other. */
export function withMatchingOrders(list: TodoState): TodoState {
  const { todos } = list;
  const ordered = new Set([...list.undoneOrder, ...list.doneOrder]);
  const others = [...todos.values()].filter(({ id }) => !ordered.has(id));
  const idsOf = (done: boolean) => others.filter((todo) => todo.done === done).map(({ id }) => id);
  return {
    ...list,
    undoneOrder: [...list.undoneOrder.filter((id) => todos.has(id)), ...idsOf(false)],
    doneOrder: [...list.doneOrder.filter((id) => todos.has(id)), ...idsOf(true)],
  };
}
