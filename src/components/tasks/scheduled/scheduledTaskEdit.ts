/** Converts a task to the fields of its form, and the changed fields to an update. */
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { isTimeZone, timeOnClocks } from '@/utils/timeZone';
import { buildEditedSchedule, intervalOf, type ScheduleEdits } from './buildEditedSchedule';
import { parseAtString, readDate } from './scheduleText';
import type { ScheduledTaskChanges } from './useScheduledTasks';

export type ScheduledTaskEdit = {
  name: string;
  prompt: string;
  timezone: string;
  project: string;
  /** Null for the machine's default model. */
  model: string | null;
  effort: string;
  schedule: ScheduleEdits;
};

const INHERITED_EFFORT = 'default';

export function scheduledTaskEditOf({ schedule, ...task }: ScheduledTask): ScheduledTaskEdit {
  return {
    name: task.name,
    prompt: task.task_prompt ?? '',
    timezone: task.timezone ?? '',
    project: task.workdir ?? '',
    model: task.profile_id ?? null,
    effort: task.reasoning_effort ?? INHERITED_EFFORT,
    schedule: {
      editKind: schedule.kind,
      editCron: schedule.kind === 'cron' ? schedule.expr : '',
      editAt: schedule.kind === 'at' ? timeOnClocks(schedule.at, task.timezone) : '',
      ...(schedule.kind === 'every'
        ? intervalOf(schedule.every_seconds)
        : { editEveryValue: '', editEveryUnit: 'min' }),
    },
  };
}

/**
 * Returns only what the user has changed, since the task may have changed on its machine, and its prompt may
 * not have loaded. An interval of 90 seconds is displayed as 2 minutes, but stays the same until the user
 * edits it.
 */
export function scheduledTaskChangesOf(
  task: ScheduledTask,
  touched: Partial<ScheduledTaskEdit>,
): ScheduledTaskChanges {
  const filled = scheduledTaskEditOf(task);
  const edit = { ...filled, ...touched };
  const isChanged = (field: keyof ScheduledTaskEdit) => !plainDataEqual(edit[field], filled[field]);
  const schedule = isChanged('schedule') && buildEditedSchedule(task.schedule, edit.schedule);
  return {
    ...(isChanged('name') && { name: edit.name }),
    ...(isChanged('prompt') && { task_prompt: edit.prompt }),
    ...(isChanged('timezone') && { timezone: edit.timezone.trim() }),
    ...(isChanged('project') && { workdir: edit.project.trim() || null }),
    ...(schedule && { schedule }),
    ...(isChanged('model') && { profile_id: edit.model }),
    ...(isChanged('effort') && {
      reasoning_effort: edit.effort === INHERITED_EFFORT ? null : edit.effort,
    }),
  };
}

export type ScheduledTaskMistakes = { date: boolean; interval: boolean; timezone: boolean };

/** Finds values that no machine could use. Unchanged fields are not checked, so they never prevent saving. */
export function scheduledTaskMistakes({ schedule, timezone }: ScheduledTaskChanges): ScheduledTaskMistakes {
  return {
    date: schedule?.kind === 'at' && readDate(parseAtString(schedule.at).date) === null,
    interval: schedule?.kind === 'every' && Number.isNaN(schedule.every_seconds),
    timezone: timezone !== undefined && !isTimeZone(timezone),
  };
}
