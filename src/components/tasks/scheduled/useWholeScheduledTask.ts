import { allOf, useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineGetScheduledTask, type ScheduledTask } from '@/sync/ops/scheduledTasks';

/**
 * Loads the fields that lists may leave out, such as a task's prompt and the messages of its runs. They are
 * loaded again after each change.
 */
export function useWholeScheduledTask(listed: ScheduledTask, machineId: string | null | undefined) {
  const partial = listed.task_prompt === undefined ? allOf(machineId, listed.id) : null;
  const { data, reload, update } = useKeyedLoad(
    partial && [...partial, listed.updated_at, listed.state.total_runs],
    ([machine, id]) => machineGetScheduledTask(machine, id),
    { keepDataWithin: partial },
  );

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
    /** Shows a saved prompt at once, and loads the task again. */
    promptSaved: (task_prompt: string) => {
      update((current) => current && { ...current, task_prompt });
      void reload();
    },
  };
}
