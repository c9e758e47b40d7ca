import { useShallow } from 'zustand/react/shallow';
import { canExpire } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { cardsOfConversation, type WobbaBadge, wobbaBadgeFor } from '@/attention/decisionViews';
import { useNow } from '@/hooks/useNow';
import { useWobbaContinuedFrom } from '@/sync/personas/useWobbas';
import { useOpenRequests } from './useOpenRequests';

/** What waits for the user in a persona's conversations, or in any other one: its cards, and requests without a card. */
export function useWobbaBadge(mainThreadId: string | null | undefined, ring = false): WobbaBadge {
  const earlier = useWobbaContinuedFrom(mainThreadId);
  // A deadline elsewhere doesn't draw this one's row.
  const hasDeadline = useDecisionDockStore(({ cards }) =>
    cardsOfConversation(cards, mainThreadId, earlier).some(canExpire),
  );
  const now = useNow(undefined, hasDeadline);
  const badge = useDecisionDockStore(
    useShallow(({ cards }) => wobbaBadgeFor(cards, mainThreadId, now, ring, earlier)),
  );
  const { count } = useOpenRequests(mainThreadId ?? '');
  return count === 0 ? badge : { count: badge.count + count, tone: 'active', ring };
}
