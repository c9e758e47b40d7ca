/**
 * Keeps the account's todo list: the server's state, as loads, pushed changes and this device's own writes report it,
 * and over it the user's changes that are still on their way. Screens read both together from the session store.
 */

import { create } from 'zustand';
import { AsyncLock } from '@/utils/AsyncLock';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import type { TodoState } from '../account/todoState';
import { kvList } from '../api/apiKv';
import { createPushedDuring } from '../api/pushedDuring';
import { captureAccount } from '../server/captureAccount';
import { storage } from '../store/storage';
import { dropEdit, forgetEdits, keepEdit, takeLeftEdits } from './keptEdits';
import { applyTodoEdit, type TodoEdit } from './todoEdit';
import {
  foldTodoChanges,
  getTodoKey,
  NO_TODOS,
  type StoredChange,
  TODO_KEY_PREFIX,
  withMatchingOrders,
} from './todoRecords';

const KEYS_MAX = 1000;

let stored: TodoState = NO_TODOS;
let isOwner = captureAccount();
const unwritten = new Set<TodoEdit>();

const loads = new AsyncLock();
const pushedDuring = createPushedDuring<StoredChange>();

/** Why the latest load failed. */
export const useTodosFailure = create<{ error: unknown }>()(() => ({ error: null }));

/**
 * Never fails: without an answer the list stays as it is, empty if it was never loaded, and `useTodosFailure` has the
 * error.
 */
export function fetchTodos(): Promise<void> {
  return loads.inLock(async () => {
    ownTodos();
    const isCurrent = isOwner;
    let failure: unknown = null;
    try {
      const { answer, pushed } = await pushedDuring.load(() =>
        kvList({ prefix: TODO_KEY_PREFIX, limit: KEYS_MAX }),
      );
      if (isCurrent()) stored = foldTodoChanges(foldTodoChanges(NO_TODOS, answer.items), pushed);
    } catch (error) {
      frontendLog(`📝 Failed to fetch todos: ${errorText(error)}`, 'warn');
      failure = error;
    }
    if (!isCurrent()) return;
    useTodosFailure.setState({ error: failure });
    show();
  });
}

export function applyTodoChanges(changes: readonly StoredChange[]): void {
  pushedDuring.note(changes);
  stored = foldTodoChanges(stored, changes);
  show();
}

/** The list that the user sees, without what another account has left: that must not be written into this one's. */
export function ownTodos(): TodoState {
  if (!isOwner()) {
    isOwner = captureAccount();
    stored = NO_TODOS;
    unwritten.clear();
    forgetEdits();
    if (storage.getState().todoState) show();
  }
  return storage.getState().todoState ?? NO_TODOS;
}

/** The version of a key that this device has seen last, its own writes included. */
export function seenVersion(key: string): number | undefined {
  return stored.versions.get(key);
}

export function beginTodoEdit(edit: TodoEdit): void {
  const begun = { ...edit, seenVersion: seenVersion(getTodoKey(edit.todo.id)) };
  unwritten.add(begun);
  keepEdit(begun);
  show();
}

/** Also shows and writes what the app could not write before it was closed. */
export function resumeTodoEdits(): void {
  ownTodos();
  const left = takeLeftEdits();
  if (left.length === 0) return;
  for (const edit of left) unwritten.add(edit);
  show();
}

/** The changes that are not written yet, oldest first. */
export function unwrittenEdits(): ReadonlySet<TodoEdit> {
  return unwritten;
}

/** A change that may not have reached the server still shows, until the next load decides. */
export function endTodoEdit(edit: TodoEdit, outcome: 'written' | 'refused' | 'unknown'): void {
  if (!unwritten.delete(edit)) return;
  dropEdit(edit);
  if (outcome === 'unknown') stored = applyTodoEdit(stored, edit);
}

function show(): void {
  storage.getState().applyTodos([...unwritten].reduce(applyTodoEdit, withMatchingOrders(stored)));
}
