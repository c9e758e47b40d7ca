/** Loads the account's todo list from its key-value store, and folds in what other devices change there. */
import { z } from 'zod';
import { captureAccount } from '@/sync/server/captureAccount';
import { log } from '@/utils/debugLog';
import { errorText } from '@/utils/errorText';
import { parseJson } from '@/utils/json';
import type { TodoItem, TodoState } from '../account/todoState';
import { type KvItem, kvList } from '../api/apiKv';
import { storage } from '../store/storage';
import { InvalidateSync } from './invalidateSync';
import type { SyncContext } from './syncContext';
import type { KvChange } from './syncMembers';

export const TODO_KEY_PREFIX = 'todo.';
const INDEX_KEY = 'todo.index';
const KEYS_MAX = 1000;

const OrderSchema = z.object({
  undoneOrder: z.array(z.string()).catch([]),
  completedOrder: z.array(z.string()).catch([]),
});

/** Fields that this app doesn't know stay in the record. */
const TodoItemSchema: z.ZodType<TodoItem> = z.looseObject({
  id: z.string(),
  title: z.string(),
  done: z.boolean(),
  createdAt: z.number(),
  updatedAt: z.number(),
  completedAt: z.number().optional(),
  linkedSessions: z
    .record(z.string(), z.object({ title: z.string(), linkedAt: z.number() }))
    .catch(() => ({})),
});

const NO_TODOS: TodoState = { todos: {}, undoneOrder: [], doneOrder: [], versions: {} };

export function createTodoRefresh(context: SyncContext) {
  const todosSync = new InvalidateSync(fetchTodos);

  async function fetchTodos(): Promise<void> {
    if (!context.hasServerAccess()) return;
    const isCurrent = captureAccount();
    try {
      const { items } = await kvList({ prefix: TODO_KEY_PREFIX, limit: KEYS_MAX });
      if (isCurrent()) storage.getState().applyTodos(readTodos(items));
    } catch (error) {
      log.log(`📝 Failed to fetch todos: ${errorText(error)}`);
      // The list that is shown stays; without one the screens need not wait any longer.
      const { todoState, applyTodos } = storage.getState();
      if (!todoState) applyTodos(NO_TODOS);
    }
  }

  async function applyTodoSocketUpdates(changes: readonly KvChange[]): Promise<void> {
    const { todoState, applyTodos } = storage.getState();
    if (todoState) applyTodos(foldTodoChanges(todoState, changes));
    else todosSync.invalidate();
  }

  return { todosSync, applyTodoSocketUpdates };
}

/** The whole list, with its orders made to match: devices that write at once may leave them apart. */
export function readTodos(items: readonly KvItem[]): TodoState {
  const { todos, undoneOrder, doneOrder, versions } = foldTodoChanges(NO_TODOS, items);
  const isHeld = (id: string) => Object.hasOwn(todos, id);
  const ordered = new Set([...undoneOrder, ...doneOrder]);
  const others = Object.keys(todos).filter((id) => !ordered.has(id));
  const isDone = (id: string) => todos[id]?.done === true;
  return {
    todos,
    undoneOrder: [...undoneOrder.filter(isHeld), ...others.filter((id) => !isDone(id))],
    doneOrder: [...doneOrder.filter(isHeld), ...others.filter(isDone)],
    versions,
  };
}

/** An entry that can't be read is left as it was, though its version is known from then on. */
export function foldTodoChanges(held: TodoState, changes: readonly KvChange[]): TodoState {
  const todos = new Map(Object.entries(held.todos));
  const versions = new Map(Object.entries(held.versions));
  let { undoneOrder, doneOrder } = held;
  for (const { key, value, version } of changes) {
    versions.set(key, version);
    const id = key.startsWith(TODO_KEY_PREFIX) ? key.slice(TODO_KEY_PREFIX.length) : '';
    if (key === INDEX_KEY) {
      const order = value ? readJson(OrderSchema, value) : null;
      if (order) ({ undoneOrder, completedOrder: doneOrder } = order);
    } else if (id && value) {
      const todo = readJson(TodoItemSchema, value);
      if (todo) todos.set(id, todo);
    } else if (id) {
      todos.delete(id);
      undoneOrder = undoneOrder.filter((other) => other !== id);
      doneOrder = doneOrder.filter((other) => other !== id);
    }
  }
  return {
    todos: Object.fromEntries(todos),
    undoneOrder,
    doneOrder,
    versions: Object.fromEntries(versions),
  };
}

function readJson<T>(schema: z.ZodType<T>, text: string): T | null {
  return schema.safeParse(parseJson(text)).data ?? null;
}
