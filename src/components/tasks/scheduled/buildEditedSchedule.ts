import type { ScheduledTaskSchedule } from '@/sync/ops/scheduledTasks';

export type IntervalUnit = 'min' | 'hr' | 'day';

/** The values in the schedule editor. Only those of the chosen kind are used. */
export type ScheduleEdits = {
  editKind: ScheduledTaskSchedule['kind'];
  editCron: string;
  editAt: string;
  editEveryValue: string;
  editEveryUnit: IntervalUnit;
};

const UNIT_SECONDS: Record<IntervalUnit, number> = { min: 60, hr: 3600, day: 86_400 };

/** Returns undefined if the schedule hasn't changed. */
export function buildEditedSchedule(
  schedule: ScheduledTaskSchedule,
  edits: ScheduleEdits,
): ScheduledTaskSchedule | undefined {
  switch (edits.editKind) {
    case 'cron': {
      const isStored = schedule.kind === 'cron' && schedule.expr === edits.editCron;
      return isStored ? undefined : { kind: 'cron', expr: edits.editCron };
    }
    case 'at': {
      const isStored = schedule.kind === 'at' && schedule.at === edits.editAt;
      return isStored ? undefined : { kind: 'at', at: edits.editAt };
    }
    case 'every': {
      const every_seconds = everySeconds(edits.editEveryValue, edits.editEveryUnit);
      if (schedule.kind !== 'every') return { kind: 'every', every_seconds };
      return schedule.every_seconds === every_seconds ? undefined : { ...schedule, every_seconds };
    }
    case 'manual':
      return schedule.kind === 'manual' ? undefined : { kind: 'manual' };
    case 'unknown':
      return undefined;
  }
}

/** Returns NaN for anything but a positive integer, so that no other interval is saved silently. */
export function everySeconds(value: string, unit: IntervalUnit): number {
  const count = /^\s*\d+\s*$/.test(value) ? Number(value) : 0;
  return count > 0 ? count * UNIT_SECONDS[unit] : Number.NaN;
}

/** Uses the largest unit without a remainder. Seconds are rounded to minutes. */
export function intervalOf(seconds: number): Pick<ScheduleEdits, 'editEveryValue' | 'editEveryUnit'> {
  const unit = (['day', 'hr'] as const).find(
    (larger) => seconds >= UNIT_SECONDS[larger] && seconds % UNIT_SECONDS[larger] === 0,
  );
  const editEveryUnit = unit ?? 'min';
  return { editEveryValue: String(Math.round(seconds / UNIT_SECONDS[editEveryUnit])), editEveryUnit };
}
