/** Shown beside the bubble of a message that has not arrived. */

import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { retryCardReply } from '@/attention/cardReplies';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import type { MessageMeta } from '@/sync/transcript/records/messageMeta';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const SLOT_SIZE = 18;

/** `cardId` names the decision card that the message answers: only such an answer can be tried again from here. */
export function DeliveryMark({ meta, cardId }: { meta: MessageMeta; cardId: string | null }) {
  const { theme } = useUnistyles();
  if (meta.deliveryState === 'sending') {
    return (
      <View style={styles.slot} testID="message-sending">
        <ActivityIndicator size="small" accessibilityLabel={t('wobbaUi.submitting')} style={styles.spinner} />
      </View>
    );
  }
  if (meta.deliveryState !== 'failed') return null;
  return (
    <>
      <View role="img" accessibilityLabel={t('i18nWobba.failed')} style={styles.slot} testID="message-failed">
        <Icon name="alert-circle-outline" size={16} color={theme.colors.warningCritical} />
      </View>
      {cardId && (
        <View style={styles.retryRow}>
          {!!meta.deliveryError && (
            <Text numberOfLines={2} style={styles.error}>
              {meta.deliveryError}
            </Text>
          )}
          <TextButton
            label={t('common.retry')}
            onPress={() => void retryCardReply(cardId)}
            style={styles.retry}
          />
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  slot: { width: SLOT_SIZE, height: SLOT_SIZE, alignItems: 'center', justifyContent: 'center' },
  spinner: { transform: [{ scale: 0.75 }] },
  retryRow: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  retry: { alignSelf: 'center' },
  error: { ...ui.type.caption, flexShrink: 1, maxWidth: 220, color: theme.colors.ink.warningCritical },
}));
