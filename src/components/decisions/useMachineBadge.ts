import { useShallow } from 'zustand/react/shallow';
import { canExpire } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { machineBadgeFor } from '@/attention/decisionViews';
import { useNow } from '@/hooks/useNow';

/** What waits for the user on these machines. */
export function useMachineBadge(machineIds: readonly string[]): { count: number; urgent: boolean } {
  // A deadline elsewhere doesn't render this again.
  const hasDeadline = useDecisionDockStore(({ cards }) =>
    cards.some((card) => machineIds.includes(card.sourceMachineId ?? '') && canExpire(card)),
  );
  const now = useNow(undefined, hasDeadline);
  return useDecisionDockStore(useShallow(({ cards }) => machineBadgeFor(cards, machineIds, now)));
}
