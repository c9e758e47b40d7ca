import { badgeOf, type WobbaBadge } from '@/attention/decisionViews';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { useDecisionViewOf, useJoinedConversations } from './useDecisionViews';
import { useRequestsIn } from './useOpenRequests';

/** What waits for the user anywhere in a persona, given its main conversation, or in any other conversation. */
export function useWobbaBadge(sessionId: string | null | undefined, ring = false): WobbaBadge {
  return useBadge(useJoinedConversations(sessionId), ring);
}

/** What waits in these threads together. */
export function useThreadsBadge(threads: readonly Pick<WobbaThread, 'threadId' | 'aliasIds'>[]): WobbaBadge {
  return useBadge(threads.flatMap(({ threadId, aliasIds = [] }) => [threadId, ...aliasIds]));
}

function useBadge(sessionIds: readonly string[], ring = false): WobbaBadge {
  const view = useDecisionViewOf(sessionIds);
  return badgeOf(view, useRequestsIn(sessionIds).length, ring);
}
