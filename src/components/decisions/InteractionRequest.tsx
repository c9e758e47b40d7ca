/** One request of an agent, until it is settled. */
import { useIsFocused } from 'expo-router';
import { use, useEffect, useRef, useState } from 'react';
import { type DecisionCard, type DecisionCardStatus, isLive } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { syncMachineCards } from '@/attention/decisionLoads';
import { type RequestLookup, resolveInteractionRequestView, successorOf } from '@/attention/decisionViews';
import type { InteractionTarget } from '@/attention/interactionLinks';
import { readInteractionCard } from '@/attention/interactionProbe';
import { useSecretRequestVisible } from '@/attention/secretAttentionStore';
import { useSecretPromptClaim } from '@/attention/secretPromptStore';
import { useCardMachineSync } from '@/attention/useCardSync';
import { useUserQuestionClaim } from '@/attention/userQuestionStore';
import { StandaloneInteractionContext } from '@/attention/useStandaloneInteractionShell';
import { useLeavePage } from '@/components/navigation/navActions';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { allOf, useKeyedLoad } from '@/loading/useKeyedLoad';
import { type TextKey, t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { WobbaPendingCards } from './WobbaPendingCards';

type InteractionRequestProps = {
  target: Required<InteractionTarget>;
  /**
   * Called once the request was dealt with. By default the page goes back, or to the conversation if a link opened it.
   */
  onCompleted?: () => void;
};

export function InteractionRequest(props: InteractionRequestProps) {
  const { machineId, requestId } = props.target;
  return <OpenRequest key={`${machineId}:${requestId}`} {...props} />;
}

const OUTCOMES: Record<Exclude<DecisionCardStatus, 'pending'>, TextKey> = {
  answered: 'i18nLive.requestDone',
  expired: 'i18nLive.requestExpired',
  withdrawn: 'i18nLive.requestWithdrawn',
  invalidated: 'i18nLive.requestCancelled',
};

function OpenRequest({ target: { machineId, requestId }, onCompleted }: InteractionRequestProps) {
  useCardMachineSync(machineId);
  useSecretRequestVisible(requestId, useIsFocused());
  const storeError = useDecisionDockStore(({ errors }) => errors.get(machineId));
  const storeCard = useDecisionDockStore(({ cards }) =>
    cards.find(({ id, sourceMachineId }) => id === requestId && sourceMachineId === machineId),
  );
  // A machine lists only its live cards. Any other card is read individually.
  const { lookup, retry } = useLookup(machineId, requestId, !storeCard);
  const { wasExpired, successor } = useSuccessor(storeCard);
  const leavePage = useLeavePage();
  const isStandalone = use(StandaloneInteractionContext);
  const leave = useLeaveOnce(wasExpired ? undefined : storeCard?.status, () => {
    if (onCompleted) onCompleted();
    else if (!isStandalone) leavePage();
    // Without a conversation the page stays, and shows what became of the request.
    else if (storeCard?.sessionId) openConversation(storeCard.sessionId, { machineId });
  });

  if (successor) {
    return <InteractionRequest target={{ machineId, requestId: successor.id }} onCompleted={onCompleted} />;
  }
  if (wasExpired && storeCard?.status === 'invalidated') {
    return <CenteredNotice title={t('i18nWobba.restartedNotice')} />;
  }
  const view = resolveInteractionRequestView({ storeCard, storeError, lookup });
  switch (view.kind) {
    case 'ready': {
      const { sessionId } = view.card;
      return (
        <>
          <RequestClaims sessionId={sessionId} />
          <WobbaPendingCards
            wobbaId={sessionId ?? ''}
            sourceMachineId={machineId}
            requestId={requestId}
            onCompleted={leave}
          />
        </>
      );
    }
    case 'loading':
      return <CenteredNotice hint={t('i18nLive.requestLoading')} />;
    case 'error':
      return (
        <CenteredNotice icon={null} hint={t('i18nLive.syncFailed', { error: failureWords(view.error) })}>
          <Button
            label={t('i18nLive.retry')}
            variant="secondary"
            action={() => syncMachineCards(machineId)}
            testID="interaction-sync-retry"
          />
        </CenteredNotice>
      );
    case 'retryable':
      return (
        <CenteredNotice icon={null} title={t('i18nLive.requestRetryHint')}>
          <Button
            label={t('i18nLive.retry')}
            variant="secondary"
            onPress={retry}
            testID="interaction-retry"
          />
        </CenteredNotice>
      );
    case 'terminal':
      return <CenteredNotice icon={null} title={t(OUTCOMES[view.status])} />;
    case 'missing':
      return <CenteredNotice icon={null} title={t('i18nLive.requestMissing')} />;
  }
}

/** The conversation's requests need no notice while one of them is on screen. Draws nothing. */
export function RequestClaims({ sessionId }: { sessionId: string | null }) {
  const isFocused = useIsFocused();
  useSecretPromptClaim(sessionId, isFocused);
  useUserQuestionClaim(sessionId, isFocused);
  return null;
}

function useLookup(machineId: string, requestId: string, wanted: boolean) {
  const { data, error, loading, reload } = useKeyedLoad(
    wanted ? allOf(machineId, requestId) : null,
    ([machine, request]) => readInteractionCard(machine, request),
    { deadlineMs: null },
  );
  const lookup: RequestLookup | null =
    !wanted || loading ? null : { matchedKey: true, card: data ?? null, error };
  return { lookup, retry: () => void reload() };
}

/** A refreshed request continues as another card. */
function useSuccessor(card: DecisionCard | undefined) {
  const [wasExpired, setWasExpired] = useState(false);
  if (card && card.status === 'expired' && isLive(card) && !wasExpired) setWasExpired(true);
  const successor = useDecisionDockStore(({ cards }) =>
    wasExpired && card?.status === 'invalidated' ? successorOf(card, cards) : undefined,
  );
  return { wasExpired, successor };
}

/** Returns the function that leaves the page, and leaves when another device has dealt with the request. */
function useLeaveOnce(status: DecisionCardStatus | undefined, onLeave: () => void): () => void {
  const hasLeft = useRef(false);
  const leave = () => {
    if (hasLeft.current) return;
    hasLeft.current = true;
    onLeave();
  };
  // A request that was settled before it was shown, or that expires, stays: the user reads what became of it.
  const [wasPending, setWasPending] = useState(false);
  if (status === 'pending' && !wasPending) setWasPending(true);
  const isHandled = wasPending && status !== undefined && status !== 'pending' && status !== 'expired';
  useEffect(() => {
    if (isHandled) leave();
  });
  return leave;
}
