import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { DecisionCard } from '@/attention/decisionCard';
import { inlineChoiceSummary } from '@/attention/inlineChoice';
import { wobbaBubbleStyles } from '@/components/chat/compact/WobbaBubble';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** The words with which the user answered a card, drawn like a message of theirs: also where the card is narrower. */
export function CardReplyStatus({ card }: { card: DecisionCard }) {
  if (card.status !== 'answered') return null;
  const reply = inlineChoiceSummary(card, card.createdAtMs)?.text ?? card.answer?.note?.trim();
  if (!reply) return null;
  return (
    <View style={styles.reply} testID={`card-reply-${card.id}`}>
      <View style={[wobbaBubbleStyles.user, styles.bubble]}>
        <Text selectable style={styles.words} testID={`card-reply-text-${card.id}`}>
          {reply}
        </Text>
      </View>
      <Text style={styles.state} testID={`card-reply-state-${card.id}`}>
        {t('i18nWobba.cardReplySent')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  reply: { alignItems: 'flex-end', gap: ui.space[1], paddingHorizontal: ui.space[4] },
  bubble: { maxWidth: '85%' },
  words: { ...ui.type.chat, color: theme.colors.text },
  state: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
