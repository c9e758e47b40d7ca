import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { DecisionCard } from '@/attention/decisionCard';
import { inlineChoiceSummary } from '@/attention/inlineChoice';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { wobbaBubbleStyles } from '../bubble/WobbaBubble';
import { Text } from '../Text';

/** The words with which the user answered a request, drawn like one of their messages. */
export function ReplyBubble({ text, testID }: { text: string; testID: string }) {
  return (
    <View style={[wobbaBubbleStyles.user, styles.bubble]}>
      <Text selectable style={styles.words} testID={testID}>
        {text}
      </Text>
    </View>
  );
}

export function CardReplyStatus({ card }: { card: DecisionCard }) {
  if (card.status !== 'answered') return null;
  const reply = inlineChoiceSummary(card, card.createdAtMs)?.text ?? card.answer?.note?.trim();
  if (!reply) return null;
  return (
    <View style={styles.reply} testID={`card-reply-${card.id}`}>
      <ReplyBubble text={reply} testID={`card-reply-text-${card.id}`} />
      <Text style={styles.state} testID={`card-reply-state-${card.id}`}>
        {t('i18nWobba.cardReplySent')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  reply: { alignItems: 'flex-end', gap: ui.space[1], paddingHorizontal: ui.space[4] },
  bubble: { alignSelf: 'flex-end', maxWidth: '85%' },
  words: { ...ui.type.chat, color: theme.colors.text },
  state: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
