/** The details of a task: its status, its cards and its threads. */
import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { rowValueStyles } from '@/components/ui/page/rowValueStyles';
import { useNowOf } from '@/hooks/useNow';
import { useGoneSessions } from '@/sync/session/goneSessions';
import { buildTaskDetail } from '@/sync/tasks/taskDetail';
import type { TaskRow } from '@/sync/tasks/taskList';
import { taskStatusLabel, taskTimeLabel } from '@/sync/tasks/taskTexts';
import type { WorkItemThread } from '@/sync/tasks/workItemRecords';
import { t } from '@/text';
import { TaskDetailItem } from './taskItems';

const TIMES_REFRESH_MS = 30_000;

export type TaskDetailBodyProps = {
  /** Null if the task was removed or hasn't loaded. */
  task: TaskRow | null;
  machineId: string;
  ownerName: string | null;
  onBackToChat: () => void;
  onOpenCard: (cardId: string) => void;
  onOpenThread: (thread: WorkItemThread) => void;
  onRemove?: (task: TaskRow) => void;
};

export function TaskDetailBody({
  task,
  machineId,
  ownerName,
  onBackToChat,
  onOpenCard,
  onOpenThread,
  onRemove,
}: TaskDetailBodyProps) {
  const nowMs = useNowOf(machineId, TIMES_REFRESH_MS);
  const gone = useGoneSessions();
  const { textDestructive } = useUnistyles().theme.colors;
  if (!task) {
    return (
      <ItemList>
        <ItemGroup>
          <Item
            title={t('i18nSession.taskEmpty')}
            icon={<RowIcon name="checkbox-outline" />}
            testID="task-missing"
          />
        </ItemGroup>
      </ItemList>
    );
  }
  const { note, activityAtMs } = task;
  const updated = taskTimeLabel(activityAtMs, nowMs);
  const rows = buildTaskDetail(task);
  return (
    <ItemList testID="task-detail">
      <ItemGroup>
        <Item
          title={t('i18nSession.taskInfoStatus')}
          detail={taskStatusLabel(task)}
          detailStyle={rowValueStyles.value}
          testID="task-status"
        />
        {note && (
          <Item title={t('i18nSession.taskInfoNote')} subtitle={note} copy={note} showChevron={false} />
        )}
        {ownerName && (
          <Item
            title={t('i18nSession.taskInfoOwner')}
            detail={ownerName}
            detailStyle={rowValueStyles.value}
          />
        )}
        {updated && (
          <Item
            title={t('i18nSession.taskInfoUpdated')}
            detail={updated}
            detailStyle={rowValueStyles.value}
          />
        )}
      </ItemGroup>
      <ItemGroup>
        {rows.length > 0 ? (
          rows.map((row) => (
            <TaskDetailItem
              key={row.key}
              row={row}
              nowMs={nowMs}
              isThreadGone={(threadId) => gone.has(threadId)}
              onOpenCard={onOpenCard}
              onOpenThread={onOpenThread}
            />
          ))
        ) : (
          <>
            <Item title={t('i18nSession.taskDetailEmpty')} icon={<RowIcon name="file-tray-outline" />} />
            <Item
              title={t('i18nSession.taskBackToChat')}
              icon={<RowIcon name="chatbubble-outline" />}
              onPress={onBackToChat}
              testID="task-back-to-chat"
            />
          </>
        )}
      </ItemGroup>
      {onRemove && (
        <ItemGroup>
          <Item
            destructive
            title={t('i18nSession.taskRemoveAction')}
            icon={<RowIcon name="trash-outline" color={textDestructive} />}
            showChevron={false}
            onPress={() => onRemove(task)}
            testID="task-remove"
          />
        </ItemGroup>
      )}
    </ItemList>
  );
}
