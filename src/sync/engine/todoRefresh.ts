/** Keeps the account's todo list up to date. */
import { storage } from '../store/storage';
import { applyTodoChanges } from '../todos/todoList';
import { refreshTodos } from '../todos/todoOps';
import { InvalidateSync } from './invalidateSync';
import type { SyncContext } from './syncContext';
import type { KvChange } from './syncMembers';

export function createTodoRefresh(context: Pick<SyncContext, 'hasServerAccess'>) {
  const todosSync = new InvalidateSync(async () => {
    if (context.hasServerAccess()) await refreshTodos();
  });
  return {
    todosSync,
    async applyTodoSocketUpdates(changes: readonly KvChange[]): Promise<void> {
      if (storage.getState().todoState) applyTodoChanges(changes);
      else todosSync.invalidate();
    },
  };
}
