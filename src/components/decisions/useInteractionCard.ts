import { type DecisionCard, isLive } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { loadDecisionCard } from '@/attention/decisionLoads';
import { retiredRowLabel } from '@/attention/pendingLabels';
import { useCardMachineSync } from '@/attention/useCardSync';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { t } from '@/text';

/**
 * The card of one request. A machine's list holds only live cards, so one that is not in the store is read by itself,
 * and a pending one again after the connection was lost.
 */
export function useInteractionCard(machineId: string, requestId: string) {
  useCardMachineSync(machineId);
  const card = useDecisionDockStore(({ cards }) =>
    cards.find(({ id, sourceMachineId }) => id === requestId && sourceMachineId === machineId),
  );
  const unknown = !card;
  const mayChange = unknown || card.status === 'pending';

  const { data: found, error } = useKeyedLoad(
    mayChange ? [machineId, requestId, unknown] : null,
    async (_key, { force }) => (card && !force) || Boolean(await loadDecisionCard(requestId, machineId)),
  );

  return {
    card,
    /** Also when the machine answered with something else. */
    failed: unknown && (error !== null || found === false),
  };
}

export function interactionStatus(card: DecisionCard | undefined, failed: boolean): string {
  if (!card) return t(failed ? 'i18nLive.retryInteraction' : 'i18nLive.requestLoading');
  if (card.status === 'pending') return t('i18nLive.pendingInteraction');
  return isLive(card) ? t('i18nWobba.expiredRestart') : retiredRowLabel(card);
}
