/**
 * The changes to todos that the server doesn't have yet, kept on the device in case the app closes before it can be reached.
 * All tabs of a browser share them; a tab that is open writes its own.
 */
import { THIS_WINDOW } from '@/platform/openWindows';
import { randomUUID } from '@/utils/randomUUID';
import { mobileCacheScope } from '../cache/cacheScope';
import { deleteTodoEdit, saveTodoEdit } from '../settings/persistence';
import type { TodoEdit } from './todoEdit';

const ids = new Map<TodoEdit, string>();
let lastKeptAt = 0;

export function keepEdit(edit: TodoEdit, id: string = randomUUID()): void {
  ids.set(edit, id);
  // The order of changes made within a millisecond counts too.
  lastKeptAt = Math.max(Date.now(), lastKeptAt + 1);
  // The account and its server.
  const scope = mobileCacheScope();
  if (scope) saveTodoEdit(id, { id, scope, windowId: THIS_WINDOW, keptAt: lastKeptAt, edit });
}

export function dropEdit(edit: TodoEdit): void {
  const id = ids.get(edit);
  if (id && ids.delete(edit)) deleteTodoEdit(id);
}

/** For edits that are no longer in memory though they remain on the device: their account isn't signed in. */
export function forgetEdits(): void {
  ids.clear();
}

export function isInMemory(id: string): boolean {
  return [...ids.values()].includes(id);
}
