/** The scheduled tasks of a machine, and everything that can be done with them. */
import { runAction } from '@/hooks/useAction';
import { usePolledLoad } from '@/hooks/usePolledLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { type MachineAnswer, throwIfRefused } from '@/sync/ops/envelope';
import {
  machineCreateScheduledTask,
  machineDeleteScheduledTask,
  machineRunScheduledTaskNow,
  machineSetScheduledTaskStatus,
  machineToggleScheduledTask,
  machineUpdateScheduledTask,
  type ScheduledTask,
  type ScheduledTaskSchedule,
  type ScheduledTaskStatus,
} from '@/sync/ops/scheduledTasks';
import {
  cachedScheduledTasks,
  invalidateScheduledTasks,
  readScheduledTasks,
  scheduledTasksReader,
} from '@/sync/tasks/scheduledTasksReader';
import { t } from '@/text';
import { loadErrorText } from '@/utils/loadError';
import { deviceTimeZone } from '@/utils/timeZone';

const POLL_MS = 120_000;
const NO_TASKS: readonly ScheduledTask[] = [];

export type ScheduledTaskInput = { name?: string; task_prompt: string; schedule: ScheduledTaskSchedule };

/** Only what has changed. Null clears a field. */
export type ScheduledTaskChanges = {
  name?: string;
  task_prompt?: string;
  timezone?: string;
  workdir?: string | null;
  schedule?: ScheduledTaskSchedule;
  profile_id?: string | null;
  reasoning_effort?: string | null;
};

/**
 * Each operation rejects when the machine refuses it, and else resolves once the list shows the change. A
 * `pollingInterval` of 0 loads only when something has changed.
 */
export function useScheduledTasks({
  machineId,
  pollingInterval = POLL_MS,
}: {
  machineId: string | null | undefined;
  pollingInterval?: number;
}) {
  const { data, loading, loadedOnce, error, reload, update } = usePolledLoad(
    machineId,
    (id, { force }) => readScheduledTasks(id, { force }),
    { intervalMs: pollingInterval, initialData: (machineId && cachedScheduledTasks(machineId)) || NO_TASKS },
  );
  useReaderChanges(scheduledTasksReader, machineId, reload);

  const change = async <Answer extends MachineAnswer>(
    operation: (id: string) => Promise<Answer>,
    fallback: string,
  ): Promise<Answer | undefined> => {
    if (!machineId) return;
    const answer = await operation(machineId);
    throwIfRefused(answer, fallback);
    invalidateScheduledTasks(machineId);
    await reload({ force: false });
    return answer;
  };

  return {
    tasks: data ?? NO_TASKS,
    loading,
    /** Whether the machine has answered; until then the list may be an old one. */
    loadedOnce,
    error: error && (loadErrorText(error) || 'Unknown error'),
    refresh: () => reload(),

    /** Its times are those of this device. */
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
      await change((id) => machineUpdateScheduledTask(id, taskId, changes), 'Failed to update task');
    },
    runTaskNow: async (taskId: string) => {
      const answer = await change((id) => machineRunScheduledTaskNow(id, taskId), 'Failed to run task');
      return { sessionId: answer?.sessionId };
    },
    /** The task leaves the list at once, whatever the next read brings. */
    deleteTask: async (taskId: string) => {
      if (!machineId) return;
      throwIfRefused(await machineDeleteScheduledTask(machineId, taskId), 'Failed to delete task');
      update((tasks) => tasks.filter(({ id }) => id !== taskId));
      invalidateScheduledTasks(machineId);
    },
  };
}

/** Machines give a new task their own zone. It stays made where this fails, which must not pass for a failed creation. */
async function moveToDeviceZone(machineId: string, { id, timezone }: ScheduledTask): Promise<void> {
  const own = deviceTimeZone();
  if (timezone === own) return;
  await runAction(() => machineUpdateScheduledTask(machineId, id, { timezone: own }), {
    failureTitle: t('settingsScheduledTasks.timezoneNotSet'),
  });
}
