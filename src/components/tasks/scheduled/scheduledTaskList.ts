/** Which tasks a machine's list shows, and what it takes to make one. */
import { type ScheduledTask, taskStatusOf } from '@/sync/ops/scheduledTasks';
import type { ScheduledTaskInput } from './useScheduledTasks';

export type ScheduledTaskFilter = 'all' | 'active' | 'paused' | 'done';

/** Old entries have no time. */
export function partitionScheduledTasks(tasks: readonly ScheduledTask[]): {
  scheduled: ScheduledTask[];
  legacy: ScheduledTask[];
} {
  return {
    scheduled: tasks.filter(({ schedule }) => schedule.kind !== 'manual'),
    legacy: tasks.filter(({ schedule }) => schedule.kind === 'manual'),
  };
}

/** A status that this app doesn't know counts as done, though only the whole list shows its task. */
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

export function visibleScheduledTasks(
  scheduled: readonly ScheduledTask[],
  filter: ScheduledTaskFilter,
  search: string,
  /** By the ids of tasks that were listed without theirs. */
  prompts?: ReadonlyMap<string, string>,
): ScheduledTask[] {
  const wanted = search.trim().toLowerCase();
  return scheduled.filter(
    (task) =>
      (filter === 'all' || STATUSES[filter].includes(taskStatusOf(task))) &&
      [task.name, task.task_prompt ?? prompts?.get(task.id)].some((text = '') =>
        text.toLowerCase().includes(wanted),
      ),
  );
}

/** Null while something is missing. The machine judges the expression. */
export function scheduledCronInput(
  prompt: string,
  cron: string,
): Pick<ScheduledTaskInput, 'task_prompt' | 'schedule'> | null {
  const [task_prompt, expr] = [prompt.trim(), cron.trim()];
  return task_prompt && expr ? { task_prompt, schedule: { kind: 'cron', expr } } : null;
}
