/** The line below a conversation's title: how many of its threads are running, or how much waits for the user. */
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { awaitingCards } from '@/attention/decisionViews';
import { useDecisionView, useJoinedConversations } from '@/components/decisions/useDecisionViews';
import { useRequestsIn } from '@/components/decisions/useOpenRequests';
import { useConversationRelations } from '@/components/navigation/conversationRelations';
import { GlassSurface } from '@/components/ui/GlassSurface';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useThreadStatusColor } from '@/components/ui/ThreadLineRow';
import { GLASS_STATUS_PILL_HEIGHT } from '@/components/wobba/glassMetrics';
import { dragRegionProps } from '@/platform/desktopWindow';
import { wobbaHeaderThreadStatus } from '@/sync/personas/threadViews';
import { useWobbaContinuedFrom } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function WobbaHeaderThreadStatus({
  sessionId,
  enabled,
  onOpenDetail,
  onGlass = false,
}: {
  sessionId: string;
  enabled: boolean;
  onOpenDetail: (kind: 'waiting' | 'running') => void;
  onGlass?: boolean;
}) {
  const { colors } = useUnistyles().theme;
  const runningColor = useThreadStatusColor('running');
  const { threads, wobbaId } = useConversationRelations(enabled ? sessionId : null);
  const ownerId = wobbaId && sessionId;
  const cards = awaitingCards(useDecisionView(ownerId));
  const requests = useRequestsIn(useJoinedConversations(ownerId));
  const mainThreadIds = [sessionId, ...useWobbaContinuedFrom(ownerId)];
  const status = wobbaHeaderThreadStatus(threads, [...cards, ...requests], mainThreadIds);
  if (!enabled || !status) return null;

  const { kind, count } = status;
  const isRunning = kind === 'running';
  const label = t(isRunning ? 'wobbaHeader.threadsWorking' : 'wobbaHeader.waitingDecisions', { count });
  const line = (
    <PlainPressable
      accessibilityLabel={label}
      hitSlop={6}
      onPress={() => onOpenDetail(kind)}
      style={styles.line}
      testID="header-thread-status"
      {...dragRegionProps('none')}
    >
      <StatusDot size={7} color={isRunning ? runningColor : colors.box.warning.text} isPulsing={isRunning} />
      <Text numberOfLines={1} style={[styles.label, isRunning ? styles.running : styles.waiting]}>
        {label}
      </Text>
    </PlainPressable>
  );
  return onGlass ? <GlassSurface style={styles.pill}>{line}</GlassSurface> : line;
}

const styles = StyleSheet.create((theme) => ({
  line: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 6 },
  // A plain header shows this as a third line, which only fits with a smaller line height.
  label: { ...ui.type.caption, lineHeight: 15, flexShrink: 1 },
  running: { color: theme.colors.header.tint, opacity: 0.85 },
  // Fainter, it could hardly be read.
  waiting: { color: theme.colors.ink.box.warning.text },
  pill: {
    height: GLASS_STATUS_PILL_HEIGHT,
    maxWidth: 300,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: GLASS_STATUS_PILL_HEIGHT / 2,
  },
}));
