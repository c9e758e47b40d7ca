import { useShallow } from 'zustand/react/shallow';
import { useOpenRequestStore } from '@/attention/openRequests';
import { useWobbaBadge } from '@/components/decisions/useWobbaBadge';
import {
  type WobbaAvatarState,
  wobbaAvatarState,
  wobbaChildThinking,
  wobbaMainThinking,
  wobbaOwningSession,
} from '@/sync/personas/avatarState';
import { lineageWobbaOf } from '@/sync/personas/wobbaLookup';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useStorage } from '@/sync/store/storage';

/** With `pendingCards`, the number of cards that wait for the user, this doesn't count them itself. */
export function useWobbaAvatarState(persona: WobbaRecord | null, pendingCards?: number): WobbaAvatarState {
  const badge = useWobbaBadge(pendingCards === undefined ? persona?.mainThreadId : null);
  const ids = persona ? [persona.mainThreadId, ...(persona.continuationChain ?? [])].filter(Boolean) : [];
  const waiting = useOpenRequestStore(useShallow((state) => state.waiting));
  const mainThinking = useStorage(
    ({ sessions }) => wobbaMainThinking(sessions, ids, waiting) || wobbaChildThinking(sessions, ids, waiting),
  );
  const threadRuns = useWobbaStore(
    ({ threadsByWobba }) =>
      !!persona && !!threadsByWobba.get(persona.id)?.some(({ status }) => status === 'running'),
  );
  return wobbaAvatarState({
    pendingCards: pendingCards ?? badge.count,
    mainThinking,
    threadStatuses: threadRuns ? ['running'] : [],
  });
}

export function useWobbaOwningSession(sessionId: string | null | undefined): WobbaRecord | null {
  const wobbas = useWobbaStore((state) => state.wobbas);
  const threadsByWobba = useWobbaStore((state) => state.threadsByWobba);
  return useStorage(
    ({ sessions }) =>
      wobbaOwningSession(wobbas, threadsByWobba, sessionId) ??
      // A persona's threads are loaded only once its home or the sidebar has been shown.
      (sessionId ? lineageWobbaOf(sessionId, wobbas, threadsByWobba, sessions) : null),
  );
}
