/** Converts a task to the fields of its form, and the changed fields to an update. */
import { isTaskOver, type ScheduledTask } from '@/sync/ops/scheduledTasks';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { hasOffset, isTimeZone, localTime, offsetOf, timeOnClocks } from '@/utils/timeZone';
import { buildEditedSchedule, intervalOf, type ScheduleEdits } from './buildEditedSchedule';
import { parseAtString, readDate } from './pickerValues';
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
 *
 * The form shows the local time in the task's zone. A stored time that names its offset doesn't follow another zone by
 * itself, so it is sent with it. Without a usable zone, only that offset says which time it is.
 */
export function scheduledTaskChangesOf(
  task: ScheduledTask,
  touched: Partial<ScheduledTaskEdit>,
): ScheduledTaskChanges {
  const filled = scheduledTaskEditOf(task);
  const edit = { ...filled, ...touched };
  const isChanged = (field: keyof ScheduledTaskEdit) => !plainDataEqual(edit[field], filled[field]);
  const timezone = edit.timezone.trim();
  const offset = task.schedule.kind === 'at' ? offsetOf(task.schedule.at) : '';
  const isRescheduled = isChanged('schedule') || (offset !== '' && isChanged('timezone'));
  const editAt = edit.schedule.editAt + (isTimeZone(timezone) ? '' : offset);
  const schedule = isRescheduled && buildEditedSchedule(task.schedule, { ...edit.schedule, editAt });
  return {
    ...(isChanged('name') && { name: edit.name }),
    ...(isChanged('prompt') && { task_prompt: edit.prompt }),
    ...(isChanged('timezone') && { timezone }),
    ...(isChanged('project') && { workdir: edit.project.trim() || null }),
    ...(schedule && { schedule }),
    ...(isChanged('model') && { profile_id: edit.model }),
    ...(isChanged('effort') && {
      reasoning_effort: edit.effort === INHERITED_EFFORT ? null : edit.effort,
    }),
  };
}

/** Whether a reminder that is over has been given a time to come. */
export function isDueAgain(
  task: ScheduledTask,
  { schedule, timezone = task.timezone }: ScheduledTaskChanges,
  now: number,
): boolean {
  if (schedule?.kind !== 'at' || !isTaskOver(task)) return false;
  const { at } = schedule;
  return hasOffset(at) ? Date.parse(at) > now : at > localTime(now, timezone);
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
