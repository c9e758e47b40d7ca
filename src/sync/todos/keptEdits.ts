/** Keeps the changes to todos that the server doesn't have yet, in case the app closes before it can be reached. */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';
import { mobileCacheScope } from '../cache/cacheScope';
import { deleteTodoEdit, loadTodoEdits, saveTodoEdit } from '../settings/persistence';
import type { TodoEdit } from './todoEdit';

const KeptEditSchema = z.object({
  id: z.string(),
  /** The account and its server. */
  scope: z.string(),
  keptAt: z.number(),
  edit: z.custom<TodoEdit>((edit) => isJsonObject(edit) && isJsonObject(edit.todo)),
});

/** The ids of the changes in memory. */
const ids = new Map<TodoEdit, string>();
let lastKeptAt = 0;

export function keepEdit(edit: TodoEdit): void {
  const id = randomUUID();
  ids.set(edit, id);
  // The order of changes made within a millisecond counts too.
  lastKeptAt = Math.max(Date.now(), lastKeptAt + 1);
  const scope = mobileCacheScope();
  if (scope) saveTodoEdit(id, { id, scope, keptAt: lastKeptAt, edit });
}

export function dropEdit(edit: TodoEdit): void {
  const id = ids.get(edit);
  if (id && ids.delete(edit)) deleteTodoEdit(id);
}

/** For changes that leave the memory but not the device, because their account isn't signed in. */
export function forgetEdits(): void {
  ids.clear();
}

/** The changes of all accounts, also of one whose sign-in has expired. */
export function allKeptEdits() {
  return loadTodoEdits().flatMap((stored) => KeptEditSchema.safeParse(stored).data ?? []);
}

/**
 * Brings the current account's changes back into memory, oldest first. Another tab may have them too: written a second time,
 * a change has no effect.
 */
export function takeLeftEdits(): TodoEdit[] {
  const inMemory = new Set(ids.values());
  return allKeptEdits()
    .filter(({ id, scope }) => scope === mobileCacheScope() && !inMemory.has(id))
    .sort((a, b) => a.keptAt - b.keptAt)
    .map(({ id, edit }) => {
      // JSON can't say that a reopened todo loses the time at which it was done.
      const fields = edit.fields?.done === false ? { completedAt: undefined, ...edit.fields } : edit.fields;
      const left = { ...edit, fields };
      ids.set(left, id);
      return left;
    });
}
