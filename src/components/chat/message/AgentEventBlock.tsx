/** Something that happened to the conversation, in one centred line. */
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import type { AgentEvent } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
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
      return t('message.usageLimitUntil', { time: timeOfDay(new Date(event.endsAt * 1000)) });
    default:
      return t('message.unknownEvent');
  }
}

function timeOfDay(date: Date): string {
  if (Number.isNaN(date.getTime())) return t('message.unknownTime');
  return date.toLocaleTimeString(undefined, { hour: '2-digit', minute: '2-digit' });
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
