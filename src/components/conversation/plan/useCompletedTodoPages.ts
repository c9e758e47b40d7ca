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
  /** Another one when the conversation or its plan has changed: what was loaded is then gone. */
  scope: CompletedTodosPager;
  loadMore: () => void;
};

export function useCompletedTodoPages(sessionId: string): CompletedTodoPages {
  const scope = useStorage(useShallow((state) => scopeOf(state, sessionId)));
  // By hand, because the pages belong to the scope: the render that brings another one must have no rows of the old.
  const pager = useMemo(() => startPager(sessionId, scope), [sessionId, scope]);
  return { ...useStore(pager.store), scope: pager, loadMore: () => void pager.loadMore() };
}

/** Everything that the pages belong to. */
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
