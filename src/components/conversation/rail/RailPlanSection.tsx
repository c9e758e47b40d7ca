/** The plan of a conversation's agent, or if there is none, its current work. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useShallow } from 'zustand/react/shallow';
import { useSessionTodoList } from '@/components/todos/useSessionTodoList';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useNowOf } from '@/hooks/useNow';
import { EMPTY_MESSAGES } from '@/sync/store/emptyRecords';
import { useStorage } from '@/sync/store/storage';
import type { PlanItem } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Row, Section } from './RailSection';
import { collectRailStats, railShellStatus, todoCounts } from './railWork';

/**
 * One second, as the running time of a shell is shown in seconds.
 */
const TICK_MS = 1000;

const STATUS_LOOKS = {
  completed: { icon: 'checkmark-circle', color: 'connected' },
  in_progress: { icon: 'radio-button-on', color: 'connecting' },
  pending: { icon: 'ellipse-outline', color: 'default' },
} as const satisfies Record<PlanItem['status'], { icon: IconName; color: string }>;

export function RailPlanSection({ sessionId, wobbaSurface }: { sessionId: string; wobbaSurface: boolean }) {
  const todos = useSessionTodoList(sessionId) ?? [];
  const { completed, total } = useSessionTodoCounts(sessionId);
  const [isExpanded, setExpanded] = useState(true);
  const hasTodos = todos.length > 0;
  // Has to stay below the hooks, since React needs them to run in the same order on each render.
  if (wobbaSurface && !hasTodos) return null;
  // A list with 2 of 5 items done gives "2/5". A total of 0 gives undefined, so the header has no
  // trailing text, unless completed is null: then the text for an unverified count takes this
  // place.
  const counts = total ? `${completed}/${total}` : undefined;
  return (
    <Section
      title={t('sessionRail.progress')}
      icon="checkmark-circle-outline"
      trailing={completed === null ? t('i18nOther.countUnverified') : counts}
      expanded={isExpanded}
      onToggle={hasTodos ? () => setExpanded(!isExpanded) : undefined}
      testID="session-rail-plan"
    >
      {hasTodos ? (
        todos.map((todo) => <Todo key={todo.id} todo={todo} />)
      ) : (
        <CurrentWork sessionId={sessionId} />
      )}
    </Section>
  );
}

export function useSessionTodoCounts(sessionId: string) {
  return useStorage(
    useShallow(({ sessionMessages }) => todoCounts(sessionMessages.get(sessionId)?.reducerState.latestTodos)),
  );
}

function Todo({ todo: { content, status } }: { todo: PlanItem }) {
  const { colors } = useUnistyles().theme;
  const { icon, color } = STATUS_LOOKS[status];
  return (
    <View style={styles.todo}>
      <View style={styles.todoIcon}>
        <Icon name={icon} size={ui.type.label.fontSize} color={colors.status[color]} />
      </View>
      <Text style={[styles.todoText, status === 'completed' && styles.done]}>{content}</Text>
    </View>
  );
}

/**
 * Stands in for a missing plan. A running shell comes first, then the number of running tools, and
 * with neither the status is idle.
 */
function CurrentWork({ sessionId }: { sessionId: string }) {
  // The stats are computed within the selector, so new messages cause a render only if one of the
  // resulting fields changes.
  const { toolCount, command, startedAt } = useStorage(
    useShallow(({ sessionMessages }) =>
      collectRailStats(sessionMessages.get(sessionId)?.messages ?? EMPTY_MESSAGES),
    ),
  );
  // Compares with undefined, not for truthiness, so that a start time of 0 would still count as a
  // running shell.
  if (startedAt !== undefined)
    return <ShellStatus sessionId={sessionId} startedAt={startedAt} command={command} />;
  return (
    <Row
      label={t('sessionRail.status')}
      value={toolCount > 0 ? t('sessionRail.toolsRunning', { count: toolCount }) : t('sessionRail.idle')}
    />
  );
}

/** A component of its own, so that the clock renders nothing else in the rail. */
function ShellStatus({
  sessionId,
  startedAt,
  command,
}: {
  sessionId: string;
  startedAt: number;
  command: string | undefined;
}) {
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  // The clock is asked for by the session's machine and ticks each second. The elapsed seconds and
  // the hint about background work both come from the same reading, so they can't disagree.
  const { seconds, suggestBackground } = railShellStatus(startedAt, useNowOf(machineId, TICK_MS));
  return (
    <View style={styles.shell} testID="session-rail-shell-status">
      <Row label={t('sessionRail.status')} value={t('sessionRail.shellRunning', { seconds })} />
      <Row label={t('sessionRail.shellCommand')} value={command} />
      {suggestBackground && (
        <Text style={styles.hint} testID="session-rail-shell-background-hint">
          {t('sessionRail.shellBackgroundHint')}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  todo: { flexDirection: 'row', gap: ui.space[2] },
  todoIcon: { height: ui.type.label.lineHeight, justifyContent: 'center' },
  todoText: { ...ui.type.label, flex: 1, minWidth: 0, color: theme.colors.text },
  done: { color: theme.colors.textSecondary, textDecorationLine: 'line-through' },
  shell: { gap: ui.space[2] },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
