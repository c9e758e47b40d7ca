/** Determines which tasks the list of a machine shows, and when a new one is complete. */
import { type ScheduledTask, taskStatusOf } from '@/sync/ops/scheduledTasks';
import type { ScheduledTaskInput } from './useScheduledTasks';

export type ScheduledTaskFilter = 'all' | 'active' | 'paused' | 'done';

/** Old entries have no time, and are returned separately. */
export function partitionScheduledTasks(tasks: readonly ScheduledTask[]): {
  scheduled: ScheduledTask[];
  legacy: ScheduledTask[];
} {
  return {
    scheduled: tasks.filter(({ schedule }) => schedule.kind !== 'manual'),
    legacy: tasks.filter(({ schedule }) => schedule.kind === 'manual'),
  };
}

/** A task with an unknown status is counted as done, but listed only among all tasks. */
export function scheduledTaskCounts(
  scheduled: readonly ScheduledTask[],
): Record<ScheduledTaskFilter, number> {
  const count = (status: string) => scheduled.filter((task) => taskStatusOf(task) === status).length;
  const [active, paused] = [count('active'), count('paused')];
  return { all: scheduled.length, active, paused, done: scheduled.length - active - paused };
}

const STATUSES: Record<Exclude<ScheduledTaskFilter, 'all'>, readonly string[]> = {
  active: ['active'],
  paused: ['paused'],
  done: ['completed', 'expired'],
};

/** Tasks that were listed without their prompts are found by their names only. */
export function visibleScheduledTasks(
  scheduled: readonly ScheduledTask[],
  filter: ScheduledTaskFilter,
  search: string,
): ScheduledTask[] {
  const wanted = search.trim().toLowerCase();
  return scheduled.filter(
    (task) =>
      (filter === 'all' || STATUSES[filter].includes(taskStatusOf(task))) &&
      [task.name, task.task_prompt].some((text = '') => text.toLowerCase().includes(wanted)),
  );
}

/** Returns null if something is missing. The machine validates the expression. */
export function scheduledCronInput(
  prompt: string,
  cron: string,
): Pick<ScheduledTaskInput, 'task_prompt' | 'schedule'> | null {
  const [task_prompt, expr] = [prompt.trim(), cron.trim()];
  return task_prompt && expr ? { task_prompt, schedule: { kind: 'cron', expr } } : null;
}
