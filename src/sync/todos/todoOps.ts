/**
 * What a user does with todos. Each change shows at once, and is then written over what the server has by that time,
 * so that nothing is lost that another device has changed. Nothing here fails: the list shows what became of it.
 */
import { classifyNetworkFailure } from '@/net/networkDiagnostic';
import { AsyncLock } from '@/utils/AsyncLock';
import { errorText } from '@/utils/errorText';
import { randomUUID } from '@/utils/randomUUID';
import { frontendLog } from '@/utils/tauri';
import type { TodoItem } from '../account/todoState';
import { type KvItem, kvGet, kvMutate } from '../api/apiKv';
import { NotAuthenticatedError } from '../api/authedFetch';
import { captureAccount } from '../server/captureAccount';
import { type TodoEdit, type TodoGroup, todoEditMutations } from './todoEdit';
import {
  applyTodoChanges,
  beginTodoEdit,
  endTodoEdit,
  fetchTodos,
  ownTodos,
  resumeTodoEdits,
  seenVersion,
  unwrittenEdits,
} from './todoList';
import { getTodoKey, type StoredChange, TODO_INDEX_KEY } from './todoRecords';

/** A write is refused only when another device has written since the last read. */
const TRIES_MAX = 4;
/** Unlike infinity, it survives JSON. */
const AT_END = Number.MAX_SAFE_INTEGER;

const writes = new AsyncLock();

/** Resolves with the new todo's id once it has been written, or could not be. */
export async function addTodo(title: string): Promise<string> {
  const id = randomUUID();
  const now = Date.now();
  const todo = { id, title, done: false, createdAt: now, updatedAt: now, linkedSessions: {} };
  await save({ todo, fields: todo, place: { group: 'undone', index: AT_END }, isNew: true });
  return id;
}

export function deleteTodo(id: string): Promise<void> {
  return change(id, () => ({ fields: null, place: null }));
}

/** The index counts within the group. A todo of the other group changes to this one. */
export function reorderTodos(id: string, index: number, group: TodoGroup): Promise<void> {
  const done = group === 'done';
  return change(id, (todo) => ({
    ...(todo.done !== done && { fields: { done, updatedAt: Date.now() } }),
    place: { group, index },
  }));
}

/** A todo that gets done becomes the first of the done ones; one that is reopened becomes the last of the open ones. */
export function toggleTodo(id: string): Promise<void> {
  const now = Date.now();
  return change(id, ({ done }) =>
    done
      ? {
          fields: { done: false, updatedAt: now, completedAt: undefined },
          place: { group: 'undone', index: AT_END },
        }
      : { fields: { done: true, updatedAt: now, completedAt: now }, place: { group: 'done', index: 0 } },
  );
}

export function updateTodoTitle(id: string, title: string): Promise<void> {
  return change(id, () => ({ fields: { title, updatedAt: Date.now() } }));
}

/** Brings back a todo that another device has deleted while the user was editing it here. */
export function restoreTodo(todo: TodoItem): Promise<void> {
  const place = { group: todo.done ? 'done' : 'undone', index: AT_END } as const;
  return save({ todo, fields: todo, place, isNew: true });
}

/** Replaces all of the todo's links. */
export function updateTodoLinkedSessions(
  id: string,
  linkedSessions: TodoItem['linkedSessions'],
): Promise<void> {
  return change(id, () => ({ fields: { linkedSessions, updatedAt: Date.now() } }));
}

/** Does nothing to a todo that isn't in the list. */
async function change(id: string, edit: (todo: TodoItem) => Omit<TodoEdit, 'todo'>): Promise<void> {
  const todo = ownTodos().todos.get(id);
  if (!todo) return;
  const changes = edit(todo);
  await save({ todo: { ...todo, ...changes.fields }, ...changes });
}

/** Writes what the user changed without a network, also before the app was closed. */
export async function sendTodoEdits(): Promise<void> {
  resumeTodoEdits();
  await writeEdits();
}

/** Loads the list, after the server has received what the user changed without a network. */
export async function refreshTodos(): Promise<void> {
  await sendTodoEdits();
  await fetchTodos();
}

async function save(edit: TodoEdit): Promise<void> {
  ownTodos();
  beginTodoEdit(edit);
  await writeEdits();
}

/**
 * Writes the changes in the order in which they were made. Those that the server can't take now wait for the next change or
 * the next load. If one has arrived without an answer, it has no effect a second time.
 */
function writeEdits(): Promise<void> {
  return writes.inLock(async () => {
    // Drops what belongs to an account that has signed out meanwhile.
    ownTodos();
    const isCurrent = captureAccount();
    const waiting = new Set<string>();
    for (const edit of unwrittenEdits()) {
      const { id } = edit.todo;
      // Written later, the earlier change of the same todo would undo this one.
      if (waiting.has(id)) continue;
      try {
        const written = await write(edit);
        if (!isCurrent()) return;
        endTodoEdit(edit, written ? 'written' : 'refused');
        if (written) applyTodoChanges(written);
        else await fetchTodos();
      } catch (error) {
        frontendLog(`📝 Failed to write a todo: ${errorText(error)}`, 'warn');
        if (!isCurrent() || classifyNetworkFailure(error) !== 'other') return;
        // The words of a new todo are nowhere else.
        if (edit.isNew || mayWorkLater(error)) waiting.add(id);
        else endTodoEdit(edit, 'unknown');
      }
    }
  });
}

/** Nothing is wrong with the change: the server has failed or is busy, or the user has to sign in again. */
function mayWorkLater(error: unknown): boolean {
  return error instanceof NotAuthenticatedError || /: (?:401|403|408|429|5\d\d)$/.test(errorText(error));
}

/** Resolves with the changes that the server has stored, or with null when it keeps what another device has written. */
async function write(edit: TodoEdit): Promise<StoredChange[] | null> {
  const key = getTodoKey(edit.todo.id);
  const readsRecord = !edit.isNew && !!edit.fields;
  for (let tries = 0; tries < TRIES_MAX; tries++) {
    const [record, index] = await Promise.all([
      readsRecord ? kvGet(key) : null,
      edit.place === undefined ? null : kvGet(TODO_INDEX_KEY),
    ]);
    const mutations = todoEditMutations(edit, { record, index }, seenVersion(key) ?? edit.seenVersion);
    const answer = await kvMutate(mutations);
    if (answer.success) {
      const versions = new Map(answer.results.map((written) => [written.key, written.version]));
      const read = [record, index].filter((item): item is KvItem => item !== null);
      return [
        ...read,
        ...mutations.map((mutation) => ({
          ...mutation,
          version: versions.get(mutation.key) ?? mutation.version + 1,
        })),
      ];
    }
    // Another device has changed the todo that was to be deleted, or a lost answer had said that the new one is stored.
    if (!readsRecord && answer.errors.some((refused) => refused.key === key)) return null;
  }
  return null;
}
