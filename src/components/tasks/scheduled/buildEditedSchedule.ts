import type { ScheduledTaskSchedule } from '@/sync/ops/scheduledTasks';

export type IntervalUnit = 'min' | 'hr' | 'day';

/** What the schedule editor shows and changes. Only the values of the chosen kind count. */
export type ScheduleEdits = {
  editKind: ScheduledTaskSchedule['kind'];
  editCron: string;
  editAt: string;
  editEveryValue: string;
  editEveryUnit: IntervalUnit;
};

const UNIT_SECONDS: Record<IntervalUnit, number> = { min: 60, hr: 3600, day: 86_400 };

/** Undefined when the schedule is still the stored one. */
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

/** NaN for anything but a whole number from 1: no other interval may take its place without a word. */
export function everySeconds(value: string, unit: IntervalUnit): number {
  const count = /^\s*\d+\s*$/.test(value) ? Number(value) : 0;
  return count > 0 ? count * UNIT_SECONDS[unit] : Number.NaN;
}

/** The largest unit that gives a whole number; seconds are rounded to minutes. */
export function intervalOf(seconds: number): Pick<ScheduleEdits, 'editEveryValue' | 'editEveryUnit'> {
  const unit = (['day', 'hr'] as const).find(
    (larger) => seconds >= UNIT_SECONDS[larger] && seconds % UNIT_SECONDS[larger] === 0,
  );
  const editEveryUnit = unit ?? 'min';
  return { editEveryValue: String(Math.round(seconds / UNIT_SECONDS[editEveryUnit])), editEveryUnit };
}
