/** The rows of the task pages. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Item, type ItemProps } from '@/components/ui/Item';
import type { IconName } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { answeredCardLine, type TaskDetailRow } from '@/sync/tasks/taskDetail';
import type { TaskRow } from '@/sync/tasks/taskList';
import { taskBadgeLabel, taskThreadTitle, taskTimeLabel } from '@/sync/tasks/taskTexts';
import type { WorkItemThread } from '@/sync/tasks/workItemRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const KIND_ICONS: Readonly<Record<TaskRow['kind'], IconName>> = {
  item: 'list-outline',
  thread: 'git-branch-outline',
  card: 'help-circle-outline',
};

/** Set by the group around the row. */
type InGroup = Pick<ItemProps, 'showDivider'>;

export function TaskItem({
  row,
  onOpen,
  onRemove,
  ...inGroup
}: { row: TaskRow; onOpen: (taskId: string) => void; onRemove?: (row: TaskRow) => void } & InGroup) {
  const { status } = useUnistyles().theme.colors;
  const { taskId, kind, title, ask, runningCount, openCardCount } = row;
  return (
    <Item
      {...inGroup}
      title={title}
      subtitle={ask ?? undefined}
      subtitleLines={2}
      icon={<RowIcon name={KIND_ICONS[kind]} />}
      rightElement={
        runningCount > 0 && (
          <StatusLabel
            color={status.connecting}
            label={t('i18nSession.taskRunningCount', { count: runningCount })}
            pulsing
            testID={`task-running-${taskId}`}
          />
        )
      }
      badge={taskBadgeLabel(openCardCount) || undefined}
      chevronBesideRightElement
      onPress={() => onOpen(taskId)}
      onLongPress={onRemove && kind === 'item' ? () => onRemove(row) : undefined}
      testID={`task-${taskId}`}
    />
  );
}

export function TaskDetailItem({
  row,
  nowMs,
  isThreadGone,
  onOpenCard,
  onOpenThread,
  ...inGroup
}: {
  row: TaskDetailRow;
  nowMs: number;
  isThreadGone: (threadId: string) => boolean;
  onOpenCard: (cardId: string) => void;
  onOpenThread: (thread: WorkItemThread) => void;
} & InGroup) {
  const shared = { ...inGroup, icon: <RowIcon name={KIND_ICONS[row.kind]} />, testID: `task-row-${row.key}` };
  const time = taskTimeLabel(row.atMs, nowMs);
  if (row.kind === 'card') {
    const { card, open } = row;
    return (
      <Item
        {...shared}
        title={open ? card.title : answeredCardLine(card)}
        subtitle={t('i18nSession.taskKindCard')}
        badge={open ? t('i18nSession.taskAwaitingAnswer') : undefined}
        detail={open ? undefined : time}
        detailStyle={styles.detail}
        muted={!open}
        onPress={() => onOpenCard(card.cardId)}
      />
    );
  }
  const { thread, previous } = row;
  const isGone = isThreadGone(thread.threadId);
  return (
    <Item
      {...shared}
      title={taskThreadTitle(thread) + (previous ? t('i18nSession.taskPrevious') : '')}
      subtitle={t(isGone ? 'i18nSession.taskThreadDeleted' : 'i18nSession.taskKindThread')}
      detail={time}
      detailStyle={styles.detail}
      muted={previous || isGone}
      disabled={isGone}
      onPress={isGone ? undefined : () => onOpenThread(thread)}
    />
  );
}

export function StatusLabel({
  color,
  label,
  pulsing = false,
  testID,
}: {
  color: string;
  label: string;
  pulsing?: boolean;
  testID?: string;
}) {
  return (
    <View style={styles.status} testID={testID}>
      <StatusDot color={color} isPulsing={pulsing} size={ui.space[2]} />
      <Text style={[styles.statusText, { color }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  detail: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  status: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  statusText: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
