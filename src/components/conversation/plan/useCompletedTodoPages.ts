import { useMemo } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { shallow } from 'zustand/shallow';
import { machineGetCompletedTodos } from '@/sync/ops/sessionLists';
import { captureAccount } from '@/sync/server/captureAccount';
import { storage, useStorage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import {
  type CompletedTodosPager,
  type CompletedTodosState,
  createCompletedTodosPager,
} from './completedTodos';

export type CompletedTodoPages = CompletedTodosState & {
  /** A new object whenever the conversation or its plan has changed, which drops the loaded pages. */
  scope: CompletedTodosPager;
  loadMore: () => void;
};

export function useCompletedTodoPages(sessionId: string): CompletedTodoPages {
  const scope = useStorage(useShallow((state) => scopeOf(state, sessionId)));
  // Memoized by hand, since the pages belong to the scope: a render with a new scope must not show rows of the old one.
  const pager = useMemo(() => startPager(sessionId, scope), [sessionId, scope]);
  return { ...useStore(pager.store), scope: pager, loadMore: () => void pager.loadMore() };
}

/** The values on which the pages depend. */
function scopeOf({ sessions, sessionMessages }: StorageState, sessionId: string) {
  const plan = sessionMessages.get(sessionId)?.reducerState.latestTodos;
  return [sessions.get(sessionId), plan?.planRevision, plan?.sourceEntryId, plan?.timestamp] as const;
}

function startPager(sessionId: string, scope: ReturnType<typeof scopeOf>): CompletedTodosPager {
  const isSameAccount = captureAccount();
  const machineId = scope[0]?.metadata?.machineId;
  return createCompletedTodosPager({
    plan: storage.getState().sessionMessages.get(sessionId)?.reducerState.latestTodos,
    ask: async (request) => (machineId ? machineGetCompletedTodos(machineId, sessionId, request) : null),
    isCurrent: () => isSameAccount() && shallow(scopeOf(storage.getState(), sessionId), scope),
  });
}
