/** The rows of the task pages. */
import { Item, type ItemProps } from '@/components/ui/Item';
import type { IconName } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { rowValueStyles } from '@/components/ui/page/rowValueStyles';
import { StatusText } from '@/components/ui/StatusText';
import { answeredCardLine, type TaskDetailRow } from '@/sync/tasks/taskDetail';
import type { TaskRow } from '@/sync/tasks/taskList';
import { taskBadgeLabel, taskThreadTitle, taskTimeLabel } from '@/sync/tasks/taskTexts';
import type { WorkItemThread } from '@/sync/tasks/workItemRecords';
import { t } from '@/text';

const KIND_ICONS: Readonly<Record<TaskRow['kind'], IconName>> = {
  item: 'list-outline',
  thread: 'git-branch-outline',
  card: 'help-circle-outline',
};

/** Set by the `ItemGroup` around the row. */
type InGroup = Pick<ItemProps, 'showDivider'>;

export function TaskItem({
  row,
  onOpen,
  onRemove,
  ...inGroup
}: { row: TaskRow; onOpen: (taskId: string) => void; onRemove?: (row: TaskRow) => void } & InGroup) {
  const { taskId, kind, title, ask, runningCount, openCardCount } = row;
  return (
    <Item
      {...inGroup}
      title={title}
      subtitle={ask ?? undefined}
      icon={<RowIcon name={KIND_ICONS[kind]} />}
      rightElement={
        runningCount > 0 && (
          <StatusText hasDot tone="busy" isPulsing testID={`task-running-${taskId}`}>
            {t('i18nSession.taskRunningCount', { count: runningCount })}
          </StatusText>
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
        detailStyle={rowValueStyles.value}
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
      detailStyle={rowValueStyles.value}
      muted={previous || isGone}
      disabled={isGone}
      onPress={isGone ? undefined : () => onOpenThread(thread)}
    />
  );
}
