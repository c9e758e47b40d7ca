/** The tasks on which the conversation's agent works. */
import { router } from 'expo-router';
import { TaskListPage } from '@/components/tasks/pages/TaskListPage';
import { useTaskList, useTasksFailure } from '@/components/tasks/useConversationTasks';
import { useTaskRemove } from '@/components/tasks/useTaskRemove';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useSessionHomeDir } from '@/sync/store/sessionHooks';
import { loadMoreWorkItems } from '@/sync/tasks/loadMoreWorkItems';
import { useWobbaWorkItemPages } from '@/sync/tasks/useWobbaWorkItems';
import type { WobbaWorkItemsResponse } from '@/sync/tasks/workItemRecords';
import { taskHref } from './detailRoutes';
import { emitDetailsEvent } from './detailsEvents';

export type ProgressTabProps = {
  data: WobbaWorkItemsResponse;
  sessionId: string;
  machineId: string;
  wobba: WobbaRecord | null;
  /** The project whose tasks show, or null for all projects. */
  repoKey: string | null;
  onRepoKey: (repoKey: string | null) => void;
};

export function ProgressTab({ data, sessionId, machineId, wobba, repoKey, onRepoKey }: ProgressTabProps) {
  const homeDir = useSessionHomeDir(sessionId);
  const donePage = useWobbaWorkItemPages(machineId, wobba?.id)?.done;
  const extraDone = donePage?.rows;
  const list = useTaskList(data, { repoKey, homeDir, extraDone });
  const whole = useTaskList(data, { homeDir, extraDone });
  const remove = useTaskRemove(wobba, machineId);
  const failure = useTasksFailure(sessionId, machineId, wobba?.id);
  if (failure && whole.open.length === 0 && whole.done.length === 0) {
    return <LoadErrorState error={failure.error} onRetry={failure.retry} />;
  }
  return (
    <TaskListPage
      sessionId={sessionId}
      list={list}
      openTasks={whole.open}
      repoKey={repoKey}
      onRepoKey={onRepoKey}
      onRemove={remove}
      onOpenTask={(taskId) => {
        emitDetailsEvent({ kind: 'navigate', sessionId });
        router.push(taskHref(sessionId, taskId));
      }}
      doneMore={
        wobba && donePage?.hasMore
          ? { ...donePage, count: Math.max(0, donePage.total - whole.done.length) }
          : undefined
      }
      onLoadMoreDone={() => {
        if (wobba && machineId) void loadMoreWorkItems(machineId, wobba.id, 'done');
      }}
    />
  );
}
