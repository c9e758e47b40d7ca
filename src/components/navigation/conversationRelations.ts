/** The threads that a conversation has started, and how to open them. */
import { router, useGlobalSearchParams, usePathname } from 'expo-router';
import { useState } from 'react';
import { useIsWideShell } from '@/components/ui/layout/windowLayoutHooks';
import { useContinuedFrom } from '@/sync/personas/continuation';
import { wobbaThreadOpenTarget } from '@/sync/personas/threadViews';
import { useWobbaForMainThread, useWobbaMachineId, useWobbaThreads } from '@/sync/personas/useWobbas';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { childRelations } from '@/sync/session/childRelations';
import { useStorage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { rememberLast } from '@/utils/remember';
import { moveUser } from './backTrail';
import { markOpenThreadHandoff } from './openThreadHandoff';
import { navigatePeer } from './runConversationNav';
import { openConversation } from './useOpenConversation';

/** The common fields of a persona's threads and the children of a plain conversation. */
type RelatedThread = Pick<WobbaThread, 'threadId' | 'title' | 'status' | 'workdir' | 'aliasIds'>;

export type ConversationRelations = {
  threads: readonly RelatedThread[];
  open: (threadId: string) => void;
  /**
   * Null if the conversation isn't the main one of a persona. The threads are then its children.
   */
  wobbaId: string | null;
};

/**
 * Hooks can't be called conditionally, so both kinds of threads are read on each render. The kind
 * that doesn't apply is asked for with null.
 */
export function useConversationRelations(sessionId: string | null): ConversationRelations {
  const wobbaId = useWobbaForMainThread(sessionId)?.id ?? null;
  const personaThreads = useWobbaThreads(useWobbaMachineId(), wobbaId);
  const children = useChildThreads(wobbaId ? null : sessionId);
  const openWobbaThread = useOpenWobbaThread();
  return wobbaId
    ? { threads: personaThreads, open: (threadId) => openWobbaThread(wobbaId, threadId), wobbaId }
    : { threads: children, open: (threadId) => openConversation(threadId), wobbaId };
}

/**
 * Returns a function that opens a persona's thread by a push, in place, or by a move to the
 * persona's home, as `wobbaThreadOpenTarget` decides.
 */
export function useOpenWobbaThread(): (wobbaId: string, threadId: string) => void {
  const wide = useIsWideShell();
  const pathname = usePathname();
  // An empty `session` counts like a missing one, since `conversationNavigation` sets '' for the
  // root persona's main conversation.
  const phoneHomeShowsMain = !useGlobalSearchParams().session;
  return (wobbaId, threadId) => {
    const thread = { wobbaId, threadId };
    const target = wobbaThreadOpenTarget({ ...thread, wide, pathname, phoneHomeShowsMain });
    if (target.kind === 'push') return router.push(target.href);
    const { setOpenThread, rootWobbaId, wobbas } = useWobbaStore.getState();
    // The thread must be set inside the callback. `moveUser` records the place before it runs, so
    // a thread set earlier would be taken for the place that the user leaves, and Back would not
    // return to the previous one.
    moveUser(() => {
      setOpenThread(thread);
      // The router doesn't navigate here, so 'none' makes `moveUser` add the history entry itself.
      // It adds none if this thread was open already.
      if (target.kind === 'in-place') return 'none';
      // The chosen root persona goes before the default one. Its home is `/`, while the others
      // have a path with their id.
      const isRoot = wobbaId === (rootWobbaId ?? wobbas.find(({ isDefault }) => isDefault)?.id);
      if (isRoot) markOpenThreadHandoff(thread);
      return navigatePeer(router, isRoot ? '/' : `/wobba/${wobbaId}`, pathname);
    });
  };
}

function useChildThreads(sessionId: string | null): readonly RelatedThread[] {
  const earlier = useContinuedFrom(sessionId);
  // `childThreads` builds a new array on each call, which a store selector must not return for
  // unchanged input. The state gives each component a remembering selector of its own, which lasts
  // across renders.
  const [select] = useState(() => rememberLast(childThreads));
  return useStorage(({ sessions }) => select(sessions, sessionId, earlier));
}

function childThreads(
  sessions: StorageState['sessions'],
  sessionId: string | null,
  earlier: readonly string[],
): RelatedThread[] {
  // Children of a plain conversation bring no aliases here, so the list that `RelatedThread`
  // requires is empty.
  return childRelations([...sessions.values()], sessionId, earlier).map((child) => ({
    ...child,
    aliasIds: [],
  }));
}
