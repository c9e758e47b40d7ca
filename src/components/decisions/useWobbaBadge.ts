import { useShallow } from 'zustand/react/shallow';
import { canExpire } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { cardsOfConversation, type WobbaBadge, wobbaBadgeFor } from '@/attention/decisionViews';
import { useNow } from '@/hooks/useNow';
import { useWobbaContinuedFrom } from '@/sync/personas/useWobbas';

/** The cards that wait in a persona's conversations. */
export function useWobbaBadge(mainThreadId: string | null | undefined, ring = false): WobbaBadge {
  const earlier = useWobbaContinuedFrom(mainThreadId);
  // A deadline elsewhere doesn't draw this one's row.
  const hasDeadline = useDecisionDockStore(({ cards }) =>
    cardsOfConversation(cards, mainThreadId, earlier).some(canExpire),
  );
  const now = useNow(undefined, hasDeadline);
  return useDecisionDockStore(
    useShallow(({ cards }) => wobbaBadgeFor(cards, mainThreadId, now, ring, earlier)),
  );
}
