import type { DecisionCard } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { loadDecisionCard, reconcileCardById } from '@/attention/decisionLoads';
import { retiredRowLabel } from '@/attention/pendingLabels';
import { useCardMachineSync } from '@/attention/useCardSync';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { t } from '@/text';

/**
 * The card of one request. A machine's list holds only live cards, so one that is not in the store is read
 * individually.
 */
export function useInteractionCard(machineId: string, requestId: string) {
  useCardMachineSync(machineId);
  const card = useDecisionDockStore(({ cards }) =>
    cards.find(({ id, sourceMachineId }) => id === requestId && sourceMachineId === machineId),
  );
  const { data, error } = useKeyedLoad(card ? null : [machineId, requestId], () =>
    loadDecisionCard(requestId, machineId),
  );
  // While its machine was away it may have been settled, and the machine's list would only take it out of the store.
  useMachineReturn(
    card?.status === 'pending' ? machineId : undefined,
    () => card && void reconcileCardById(card),
  );

  return {
    card,
    /** True also when the machine answered with something else. */
    failed: !card && (error !== null || data === null),
  };
}

export function interactionStatus(card: DecisionCard | undefined, failed: boolean): string {
  if (!card) return t(failed ? 'i18nLive.retryInteraction' : 'i18nLive.requestLoading');
  return card.status === 'pending' ? t('i18nLive.pendingInteraction') : retiredRowLabel(card);
}
