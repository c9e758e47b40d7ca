/** Something that happened to the conversation, in one centred line. */
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import type { AgentEvent } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { formatTimeOrMoment } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';

export function AgentEventBlock({ event }: { event: AgentEvent }) {
  return (
    <Text selectable style={styles.line}>
      {eventText(event)}
    </Text>
  );
}

function eventText(event: AgentEvent): string {
  switch (event.type) {
    case 'switch':
      return t('message.switchedToMode', { mode: event.mode });
    case 'message':
      return event.message;
    case 'limit-reached':
      return t('message.usageLimitUntil', {
        time: formatTimeOrMoment(event.endsAt * 1000) || t('message.unknownTime'),
      });
    default:
      return t('message.unknownEvent');
  }
}

const styles = StyleSheet.create((theme) => ({
  line: {
    ...ui.type.bodySmall,
    marginHorizontal: ui.space[2],
    paddingVertical: ui.space[2],
    textAlign: 'center',
    color: theme.colors.agentEventText,
  },
}));
