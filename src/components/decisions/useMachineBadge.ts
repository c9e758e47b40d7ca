import { useShallow } from 'zustand/react/shallow';
import { canExpire } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { machineBadgeFor } from '@/attention/decisionViews';
import { useOpenRequestStore } from '@/attention/openRequests';
import { useNow } from '@/hooks/useNow';

/** What waits for the user on these machines. */
export function useMachineBadge(machineIds: readonly string[]): { count: number; urgent: boolean } {
  // A deadline elsewhere doesn't render this again.
  const hasDeadline = useDecisionDockStore(({ cards }) =>
    cards.some((card) => machineIds.includes(card.sourceMachineId ?? '') && canExpire(card)),
  );
  const now = useNow(undefined, hasDeadline);
  const { count, urgent } = useDecisionDockStore(
    useShallow(({ cards }) => machineBadgeFor(cards, machineIds, now)),
  );
  const requestCount = useOpenRequestStore(
    ({ requests }) => requests.filter(({ machineId }) => machineIds.includes(machineId ?? '')).length,
  );
  return { count: count + requestCount, urgent: urgent || requestCount > 0 };
}
