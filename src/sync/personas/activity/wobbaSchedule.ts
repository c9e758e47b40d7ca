/** The scheduled tasks of a persona, and what is said of them. */
import { cronLabel } from '@/sync/tasks/cronLabel';
import { t } from '@/text';
import { formatMoment, isToday } from '@/text/formatMoment';
import { hasOffset, isTimeZone, localTime, withForeignZone } from '@/utils/timeZone';
import { type ScheduledTask, taskStatusOf } from '../../ops/scheduledTasks';
import type { WobbaRecord, WobbaThread } from '../wobbaRecords';
import { dayAndTimeLabel } from './dayLabels';

const HOUR_S = 3600;
const DAY_S = 24 * HOUR_S;

export type ScheduleStatus = { label: string; tone: 'active' | 'muted' | 'error' };

/** Those that began in one of its conversations, and those that work in its folder. The next to run comes first. */
export function wobbaScheduledTasks(
  tasks: readonly ScheduledTask[],
  wobba: Pick<WobbaRecord, 'mainThreadId' | 'continuationChain' | 'workdir'> | null | undefined,
  threads: readonly WobbaThread[],
): ScheduledTask[] {
  if (!wobba) return [];
  const sessions = new Set([
    ...(wobba.continuationChain ?? []),
    wobba.mainThreadId,
    ...threads.map(({ threadId }) => threadId),
  ]);
  const workdir = withoutSlash(wobba.workdir);
  const nextRun = ({ state }: ScheduledTask) => state.next_run_at ?? Number.POSITIVE_INFINITY;
  return tasks
    .filter(
      (task) =>
        (task.session_id && sessions.has(task.session_id)) ||
        (workdir !== '' && withoutSlash(task.workdir) === workdir),
    )
    .sort((a, b) => (nextRun(a) === nextRun(b) ? 0 : nextRun(a) - nextRun(b)));
}

export function scheduleLabel(
  schedule: ScheduledTask['schedule'] | undefined,
  now = new Date(),
  timezone?: string,
): string {
  switch (schedule?.kind) {
    case 'cron':
      return cronLabel(schedule.expr, now, timezone) ?? withForeignZone(schedule.expr, timezone);
    case 'every':
      return intervalLabel(schedule.every_seconds);
    case 'at':
      return onceLabel(schedule.at, now.getTime(), timezone);
    case 'manual':
      return t('i18nFinal.manualSchedule');
    case 'unknown':
    case undefined:
      return t('i18nFinal.scheduled');
  }
}

/** Both times are read in the local time of the task's zone, where it may already be another day. */
function onceLabel(time: string, now: number, timezone: string | undefined): string {
  const isMoment = hasOffset(time);
  const at = Date.parse(isMoment ? localTime(time, timezone) : time);
  if (Number.isNaN(at)) return t('i18nFinal.once');
  const today = Date.parse(localTime(now, timezone));
  // "Today" reads as if it were still to come.
  const isPast = at <= today && isToday(at, today);
  const label = isPast ? formatMoment(at, { now: today }) : dayAndTimeLabel(at, today);
  // In a zone that the platform doesn't know, a moment is shown in this device's.
  return isMoment && !isTimeZone(timezone ?? '') ? label : withForeignZone(label, timezone, now);
}

export function scheduleStatus(task: Pick<ScheduledTask, 'status' | 'enabled' | 'state'>): ScheduleStatus {
  const { running_since, consecutive_errors = 0 } = task.state;
  if (running_since) return { label: t('i18nFinal.scheduleRunning'), tone: 'active' };
  switch (taskStatusOf(task)) {
    case 'paused':
      return { label: t('i18nFinal.paused'), tone: 'muted' };
    case 'completed':
      return { label: t('i18nFinal.done'), tone: 'muted' };
    case 'expired':
      return { label: t('i18nFinal.expired'), tone: 'muted' };
  }
  return consecutive_errors > 0
    ? { label: t('i18nFinal.lastFailed'), tone: 'error' }
    : { label: t('i18nFinal.enabled'), tone: 'active' };
}

function intervalLabel(seconds: number): string {
  if (seconds < HOUR_S) return t('i18nFinal.everyMinutes', { count: Math.max(1, Math.round(seconds / 60)) });
  return seconds < DAY_S
    ? t('i18nFinal.everyHours', { count: Math.round(seconds / HOUR_S) })
    : t('i18nFinal.everyDays', { count: Math.round(seconds / DAY_S) });
}

function withoutSlash(path: string | undefined): string {
  return path?.replace(/\/+$/, '') ?? '';
}
