import { useShallow } from 'zustand/react/shallow';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { type WobbaBadge, wobbaBadgeFor } from '@/attention/decisionViews';
import { useNow } from '@/hooks/useNow';
import { useWobbaContinuedFrom } from '@/sync/personas/useWobbas';

/** The cards that wait in a persona's conversations. */
export function useWobbaBadge(mainThreadId: string | null | undefined, ring = false): WobbaBadge {
  const now = useNow();
  const earlier = useWobbaContinuedFrom(mainThreadId);
  return useDecisionDockStore(
    useShallow(({ cards }) => wobbaBadgeFor(cards, mainThreadId, now, ring, earlier)),
  );
}
