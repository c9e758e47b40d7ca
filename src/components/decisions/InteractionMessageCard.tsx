import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { takesTypedReply } from '@/attention/cardReplyPlan';
import { cardTitle } from '@/attention/decisionCard';
import { isInlineChoiceFor } from '@/attention/inlineChoice';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { CardReplyStatus } from './CardReplyStatus';
import { InlineChoiceCard } from './InlineChoiceCard';
import { QuoteCardButton } from './QuoteCardButton';
import { interactionStatusKey, useInteractionCard } from './useInteractionCard';

type InteractionMessageCardProps = {
  machineId: string;
  requestId: string;
  /** Without padding at the sides, for a row that has its own. */
  flush?: boolean;
  sessionId?: string;
};

/**
 * An agent's request in the transcript. A question is answered in place; any other request shows its title and state,
 * and can be refused in words.
 */
export function InteractionMessageCard({
  machineId,
  requestId,
  flush = false,
  sessionId,
}: InteractionMessageCardProps) {
  const { card, failed } = useInteractionCard(machineId, requestId);
  return (
    <View style={[styles.request, !flush && styles.inset]}>
      {card && isInlineChoiceFor(card, sessionId) ? (
        <InlineChoiceCard card={card} sessionId={sessionId} />
      ) : (
        <View style={styles.panel}>
          <View style={styles.words}>
            <Text style={styles.title} testID={`interaction-title-${requestId}`}>
              {card ? cardTitle(card) : t('i18nLive.interactionRequest')}
            </Text>
            <Text style={styles.status} testID={`interaction-status-${requestId}`}>
              {t(interactionStatusKey(card, failed))}
            </Text>
          </View>
          {card && sessionId && takesTypedReply(card) && (
            <QuoteCardButton sessionId={sessionId} cardId={card.id} />
          )}
        </View>
      )}
      {card && <CardReplyStatus card={card} />}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  request: { alignSelf: 'stretch', gap: ui.space[2], marginBottom: ui.space[4] },
  inset: { paddingHorizontal: ui.space[4] },
  panel: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.chat.panelLow,
  },
  words: { flex: 1 },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  status: { ...ui.type.secondary, color: theme.colors.textSecondary },
}));
