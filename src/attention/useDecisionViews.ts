/*
 * Derives a badge from the stored cards, the time and what the main thread continues.
 */
import { useShallow } from 'zustand/react/shallow';
import { useNow } from '@/hooks/useNow';
import { useWobbaContinuedFrom } from '@/sync/personas/useWobbas';
import { useDecisionDockStore } from './decisionDockStore';
import { type WobbaBadge, wobbaBadgeFor } from './decisionViews';

/** The cards that wait in a persona's conversations. */
export function useWobbaBadge(mainThreadId: string | null | undefined, ring = false): WobbaBadge {
  const now = useNow();
  const earlier = useWobbaContinuedFrom(mainThreadId);
  // The shallow comparison keeps the previous badge while its fields are equal, which spares the
  // view a render.
  return useDecisionDockStore(
    useShallow(({ cards }) => wobbaBadgeFor(cards, mainThreadId, now, ring, earlier)),
  );
}
