/** The scheduled tasks of a machine, and all operations on them. */
import { runAction } from '@/hooks/useAction';
import { usePolledLoad } from '@/hooks/usePolledLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { type MachineAnswer, throwIfRefused } from '@/sync/ops/envelope';
import {
  cachedScheduledTasks,
  machineCreateScheduledTask,
  machineDeleteScheduledTask,
  machineRunScheduledTaskNow,
  machineSetScheduledTaskStatus,
  machineToggleScheduledTask,
  machineUpdateScheduledTask,
  readScheduledTasks,
  type ScheduledTask,
  type ScheduledTaskSchedule,
  type ScheduledTaskStatus,
  scheduledTaskLists,
} from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { nowOf } from '@/utils/otherClocks';
import { deviceTimeZone } from '@/utils/timeZone';
import { isDueAgain } from './scheduledTaskEdit';

const POLL_MS = 120_000;
const NO_TASKS: readonly ScheduledTask[] = [];

export type ScheduledTaskInput = { name?: string; task_prompt: string; schedule: ScheduledTaskSchedule };

/** Contains only the changed fields. Null clears a field. */
export type ScheduledTaskChanges = {
  name?: string;
  task_prompt?: string;
  timezone?: string;
  workdir?: string | null;
  schedule?: ScheduledTaskSchedule;
  profile_id?: string | null;
  reasoning_effort?: string | null;
};

/** Each operation rejects if the machine refuses it, and otherwise resolves once the list shows the change. */
export function useScheduledTasks({ machineId }: { machineId: string | null | undefined }) {
  const { data, loading, loadedOnce, error, reload, update } = usePolledLoad(
    machineId,
    (id, { force }) => readScheduledTasks(id, { force }),
    { intervalMs: POLL_MS, initialData: (machineId && cachedScheduledTasks(machineId)) || NO_TASKS },
  );
  useReaderChanges(scheduledTaskLists, machineId, reload);

  const change = async <Answer extends MachineAnswer>(
    operation: (id: string) => Promise<Answer>,
    fallback: string,
  ): Promise<Answer | undefined> => {
    if (!machineId) return;
    const answer = await operation(machineId);
    throwIfRefused(answer, fallback);
    await reload({ force: false });
    return answer;
  };

  return {
    tasks: data ?? NO_TASKS,
    loading,
    /** Whether the machine has answered. Until then, the list may be outdated. */
    loadedOnce,
    error,
    refresh: () => reload(),

    /** The times are in this device's time zone. */
    createTask: async (input: ScheduledTaskInput) => {
      const create = async (id: string) => {
        const answer = await machineCreateScheduledTask(id, input);
        if (answer.task) await moveToDeviceZone(id, answer.task);
        return answer;
      };
      return (await change(create, 'Failed to create task'))?.task;
    },
    toggleTask: async (taskId: string, enabled: boolean) => {
      await change((id) => machineToggleScheduledTask(id, taskId, enabled), 'Failed to toggle task');
    },
    setTaskStatus: async (taskId: string, status: ScheduledTaskStatus) => {
      await change((id) => machineSetScheduledTaskStatus(id, taskId, status), 'Failed to update task status');
    },
    updateTask: async (taskId: string, changes: ScheduledTaskChanges) => {
      const task = data?.find(({ id }) => id === taskId);
      const update = async (id: string) => {
        const answer = await machineUpdateScheduledTask(id, taskId, changes);
        if (answer.success && task && isDueAgain(task, changes, nowOf(id))) await reopen(id, taskId);
        return answer;
      };
      await change(update, 'Failed to update task');
    },
    runTaskNow: async (taskId: string) => {
      const answer = await change((id) => machineRunScheduledTaskNow(id, taskId), 'Failed to run task');
      return { sessionId: answer?.sessionId };
    },
    /** The task disappears from the list at once, even if the next load still includes it. */
    deleteTask: async (taskId: string) => {
      if (!machineId) return;
      throwIfRefused(await machineDeleteScheduledTask(machineId, taskId), 'Failed to delete task');
      update((tasks) => tasks.filter(({ id }) => id !== taskId));
    },
  };
}

/** The changes are stored by then, so that a failure must not be reported as theirs. */
async function reopen(machineId: string, taskId: string): Promise<void> {
  await runAction(() => machineSetScheduledTaskStatus(machineId, taskId, 'active'), {
    failureTitle: t('settingsScheduledTasks.reopen'),
  });
}

/**
 * Machines create a task in their own time zone. If changing that fails, the task exists nevertheless, so
 * this must not be reported as a failed creation.
 */
async function moveToDeviceZone(machineId: string, { id, timezone }: ScheduledTask): Promise<void> {
  const own = deviceTimeZone();
  if (timezone === own) return;
  await runAction(() => machineUpdateScheduledTask(machineId, id, { timezone: own }), {
    failureTitle: t('settingsScheduledTasks.timezoneNotSet'),
  });
}
