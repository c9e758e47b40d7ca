import { useEffect } from 'react';
import type { DecisionCard } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { loadDecisionCard } from '@/attention/decisionLoads';
import { useCardMachineSync } from '@/attention/useCardSync';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { apiSocket } from '@/sync/apiSocket';
import { errorText } from '@/utils/errorText';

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

  const {
    data: found,
    error,
    reload,
  } = useKeyedLoad(
    mayChange ? [machineId, requestId, unknown] : null,
    async (_key, { force }) => (card && !force) || Boolean(await loadDecisionCard(requestId, machineId)),
  );
  useEffect(
    () => (mayChange ? apiSocket.onReconnected(() => void reload()) : undefined),
    [mayChange, reload],
  );

  return {
    card,
    /** Also when the machine answered with something else. */
    failed: unknown && (error !== null || found === false),
    /** The machine does not know it. */
    missing: unknown && error !== null && /\bnot found\b/i.test(errorText(error)),
    retry: () => void reload({ force: true }),
  };
}

export function interactionStatusKey(card: DecisionCard | undefined, failed: boolean) {
  switch (card?.status) {
    case 'answered':
      return 'i18nLive.handledHistory';
    case 'withdrawn':
      return 'i18nLive.withdrawnHistory';
    case 'invalidated':
      return 'i18nLive.cancelledHistory';
    case 'expired':
      return card.endedByContinuation ? 'i18nLive.interruptedHistory' : 'i18nLive.expiredHistory';
    case 'pending':
      return 'i18nLive.pendingInteraction';
    case undefined:
      return failed ? 'i18nLive.retryInteraction' : 'i18nLive.requestLoading';
  }
}
