/** The messages that wait until the agent is free. Today they are only shown: none can be edited or withdrawn. */
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useSessionOutbox } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const MAX_HEIGHT = 120;

export function QueuedMessagesPanel({ sessionId }: { sessionId: string }) {
  const { colors } = useUnistyles().theme;
  const messages = useSessionOutbox(sessionId);
  if (messages.length === 0) return null;
  return (
    <ScrollView style={styles.panel} contentContainerStyle={styles.rows} testID="queued-messages">
      {messages.map(({ id, text }) => (
        <View key={id} style={styles.row}>
          <Icon name="time-outline" size={16} color={colors.textSecondary} />
          <Text numberOfLines={1} style={styles.text}>
            {text}
          </Text>
          <Text style={styles.state}>{t('agentInput.queued')}</Text>
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    flexGrow: 0,
    maxHeight: MAX_HEIGHT,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  rows: { gap: ui.space[2], paddingHorizontal: ui.space[4], paddingVertical: ui.space[3] },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  text: { ...ui.type.secondary, flex: 1, color: theme.colors.text },
  state: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
