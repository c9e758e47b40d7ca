import { router, useIsFocused } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { questionFromCard } from '@/attention/cardQuestions';
import { takesTypedReply } from '@/attention/cardReplyPlan';
import { cardTitle } from '@/attention/decisionCard';
import { isInlineChoiceFor } from '@/attention/inlineChoice';
import { useSecretRequestVisible } from '@/attention/secretAttentionStore';
import { WobbaCardRow } from '@/components/ui/bubble/WobbaBubble';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { CardReplyStatus } from '@/components/ui/request/CardReplyStatus';
import { Text } from '@/components/ui/Text';
import { interactHref } from '@/sync/personas/pushOpen';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { DecisionAttachmentList } from './DecisionAttachmentList';
import { InlineChoiceCard } from './InlineChoiceCard';
import { openCardPage } from './openCardPage';
import { QuoteCardButton } from './QuoteCardButton';
import { interactionStatus, useInteractionCard } from './useInteractionCard';

type InteractionMessageCardProps = {
  machineId: string;
  requestId: string;
  /** No wider than an agent's bubble. */
  flush?: boolean;
  sessionId?: string;
};

/**
 * An agent's request in the transcript. A question is answered in place; any other request shows its title and state,
 * leads to its page, and can be refused in words.
 */
export function InteractionMessageCard({
  machineId,
  requestId,
  flush = false,
  sessionId,
}: InteractionMessageCardProps) {
  const { theme } = useUnistyles();
  const { card, failed } = useInteractionCard(machineId, requestId);
  const isPending = card?.status === 'pending';
  useSecretRequestVisible(requestId, useIsFocused() && isPending);

  // Questions that this version can't read are left to the card's page, and to an answer in words.
  const isInline = card && isInlineChoiceFor(card, sessionId) && (!isPending || questionFromCard(card));

  const title = card ? cardTitle(card) : t('i18nLive.interactionRequest');
  const status = interactionStatus(card, failed);
  const open = () => {
    const route = interactHref(machineId, requestId);
    if (isPending) openCardPage(router, card);
    else if (route) router.push(route);
  };

  const request = isInline ? (
    <InlineChoiceCard card={card} sessionId={sessionId} />
  ) : (
    <View style={styles.parts}>
      <PlainPressable
        role="link"
        aria-label={`${title}，${status}`}
        onPress={open}
        feedback="fill"
        style={[styles.panel, isPending && styles.pendingPanel]}
        testID={`interaction-link-${requestId}`}
      >
        <View style={styles.words}>
          <Text style={styles.title} testID={`interaction-title-${requestId}`}>
            {title}
          </Text>
          <Text
            numberOfLines={2}
            style={[styles.status, isPending && styles.pending]}
            testID={`interaction-status-${requestId}`}
          >
            {status}
          </Text>
        </View>
        <Icon name="chevron-forward" size={ui.space[4]} color={theme.colors.textSecondary} />
      </PlainPressable>
      {card && sessionId && takesTypedReply(card) && (
        <View style={styles.quote}>
          <QuoteCardButton sessionId={sessionId} cardId={card.id} />
        </View>
      )}
      {card && (
        <DecisionAttachmentList
          card={card}
          previewSessionId={sessionId}
          testID={`interaction-attachments-${requestId}`}
        />
      )}
    </View>
  );

  return (
    <View style={[styles.request, styles.parts]}>
      {flush ? <WobbaCardRow>{request}</WobbaCardRow> : <View style={styles.inset}>{request}</View>}
      {card && <CardReplyStatus card={card} />}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  request: { alignSelf: 'stretch', marginBottom: ui.space[4] },
  parts: { gap: ui.space[2] },
  inset: { paddingHorizontal: ui.space[4] },
  panel: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.card,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: theme.colors.chat.panelLow,
  },
  pendingPanel: {
    borderColor: theme.colors.box.warning.border,
    backgroundColor: theme.colors.box.warning.background,
  },
  words: { flex: 1, gap: 2 },
  quote: { alignItems: 'flex-end' },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  status: { ...ui.type.secondary, color: theme.colors.textSecondary },
  pending: { ...semiBoldText(), color: theme.colors.text },
}));
