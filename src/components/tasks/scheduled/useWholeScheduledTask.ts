import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineGetScheduledTask, type ScheduledTask } from '@/sync/ops/scheduledTasks';
import { useReloadOnChange } from './useReloadOnChange';

/** Lists may leave out a task's prompt and what its runs told: this fetches them, and again after each change. */
export function useWholeScheduledTask(listed: ScheduledTask, machineId: string | null | undefined) {
  const isPartial = listed.task_prompt === undefined && !!machineId;
  const { data, reload, update } = useKeyedLoad(
    isPartial ? ([machineId, listed.id] as const) : null,
    ([machine, id]) => machineGetScheduledTask(machine, id),
  );

  useReloadOnChange([listed], reload);

  const whole = data?.id === listed.id ? data : null;
  const task: ScheduledTask = whole
    ? {
        ...listed,
        task_prompt: whole.task_prompt ?? '',
        state: {
          ...listed.state,
          outcomes: whole.state.outcomes.length > 0 ? whole.state.outcomes : listed.state.outcomes,
        },
      }
    : listed;
  return {
    task,
    /** Shows a prompt that the machine has taken at once, and fetches the task again. */
    promptSaved: (task_prompt: string) => {
      update((held) => held && { ...held, task_prompt });
      void reload();
    },
  };
}
