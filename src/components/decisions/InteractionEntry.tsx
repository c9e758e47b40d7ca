/**
 * The page of one request: from a link, a notification or its row in a conversation.
 *
 * STAND-IN: it shows the one card, without shelving it for later and without telling an unreachable machine from a
 * request that could not be loaded.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { questionFromCard } from '@/attention/cardQuestions';
import type { DecisionCard, DecisionCardStatus } from '@/attention/decisionCard';
import { type InteractionTarget, parseInteractionTarget } from '@/attention/interactionLinks';
import { useSecretRequestVisible } from '@/attention/secretAttentionStore';
import { useDecisionDockActions } from '@/attention/useCardActions';
import { useAuth } from '@/auth/AuthContext';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Text } from '@/components/ui/Text';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { DecisionBody } from './DecisionBody';
import { InlineChoiceCard } from './InlineChoiceCard';
import { useInteractionCard } from './useInteractionCard';

export function InteractionEntry() {
  const target = parseInteractionTarget(useLocalSearchParams());
  const { hasAppAccess } = useAuth();
  if (!target?.requestId) return <CenteredNotice icon="link-outline" title={t('i18nLive.invalidLink')} />;
  if (!hasAppAccess) return <BrowserAuthEntry />;
  const { machineId, requestId } = target;
  return <InteractionRequest key={`${machineId}/${requestId}`} machineId={machineId} requestId={requestId} />;
}

const OUTCOMES: Record<Exclude<DecisionCardStatus, 'pending'>, TextKey> = {
  answered: 'i18nLive.requestDone',
  expired: 'i18nLive.requestExpired',
  withdrawn: 'i18nLive.requestWithdrawn',
  invalidated: 'i18nLive.requestCancelled',
};

function InteractionRequest({ machineId, requestId }: Required<InteractionTarget>) {
  const { card, failed, missing, retry } = useInteractionCard(machineId, requestId);
  useSecretRequestVisible(requestId, true);
  useLeaveOnceHandled(card?.status);

  if (card?.status === 'pending') return <PendingRequest card={card} />;
  if (card) return <CenteredNotice icon="checkmark-circle-outline" title={t(OUTCOMES[card.status])} />;
  if (missing) return <CenteredNotice icon="help-circle-outline" title={t('i18nLive.requestMissing')} />;
  if (!failed) return <CenteredNotice hint={t('i18nLive.requestLoading')} />;
  return (
    <CenteredNotice icon="cloud-offline-outline" title={t('i18nLive.requestRetryHint')}>
      <Button label={t('common.retry')} variant="secondary" onPress={retry} testID="interaction-retry" />
    </CenteredNotice>
  );
}

function PendingRequest({ card }: { card: DecisionCard }) {
  const { busyId, error, answer } = useDecisionDockActions();
  const { sessionId } = card;
  return (
    <ScreenScroll keyboard contentContainerStyle={styles.page} testID="interaction-request">
      <ContentColumn style={styles.column}>
        {questionFromCard(card) ? (
          // A free answer is typed into the conversation that asks.
          <InlineChoiceCard
            card={card}
            sessionId={sessionId ?? undefined}
            onAnswering={() => sessionId && openConversation(sessionId)}
          />
        ) : (
          <>
            <DecisionBody
              card={card}
              busy={busyId === card.id}
              onAnswer={(choiceId) => void answer(card, { choiceIds: [choiceId], note: null })}
            />
            {error !== null && (
              <Text accessibilityRole="alert" style={styles.error}>
                {error}
              </Text>
            )}
          </>
        )}
      </ContentColumn>
    </ScreenScroll>
  );
}

/** Whoever came from the conversation goes back to it. A request that was settled before, or has expired, stays. */
function useLeaveOnceHandled(status: DecisionCardStatus | undefined): void {
  const [wasPending, setWasPending] = useState(false);
  if (status === 'pending' && !wasPending) setWasPending(true);
  const isHandled = wasPending && status !== undefined && status !== 'pending' && status !== 'expired';
  useEffect(() => {
    if (isHandled && router.canGoBack()) router.back();
  }, [isHandled]);
}

const styles = StyleSheet.create((theme) => ({
  page: { paddingVertical: ui.space[6] },
  column: { gap: ui.space[3] },
  error: { ...ui.type.secondary, color: theme.colors.textDestructive },
}));
