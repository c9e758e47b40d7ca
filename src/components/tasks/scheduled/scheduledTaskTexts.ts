/** The colour and texts of a task's row in the list. */

import { type ScheduledTask, type ScheduledTaskSchedule, taskStatusOf } from '@/sync/ops/scheduledTasks';
import { cronLabel, onceLabel } from '@/sync/tasks/cronLabel';
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';
import { pad2 } from '@/utils/clockTime';
import { withForeignZone } from '@/utils/timeZone';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;
/**
 * Finds the minute, the hour, the day of the month and the weekday. Steps such as every second day have no word of their
 * own.
 */
const ONE_TIME_OF_DAY = /^(\d+)\s+(\d+)\s+([^\s/]+)\s+\*\s+([^\s/]+)$/;

/** The colours are the same in every theme. */
export function getScheduledTaskStatus(task: ScheduledTask): string {
  const status = taskStatusOf(task);
  if (task.state.running_since) return '#007AFF';
  if (status === 'completed') return '#34C759';
  if (status === 'expired' || status === 'paused') return '#8E8E93';
  if (isFailing(task)) return '#FF9500';
  return task.delete_after_run ? '#AF52DE' : '#34C759';
}

export function isFailing({ state }: ScheduledTask): boolean {
  return state.last_status === 'failed' && (state.consecutive_errors ?? 0) > 0;
}

export function formatSchedule(schedule: ScheduledTaskSchedule, timezone?: string): string {
  switch (schedule.kind) {
    case 'at':
      return t('settingsScheduledTasks.scheduleOnce', { time: onceLabel(schedule.at, timezone) });
    case 'every':
      return formatInterval(schedule.every_seconds);
    case 'cron':
      return formatCadence(schedule.expr, timezone);
    case 'manual':
      return t('settingsScheduledTasks.scheduleManual');
    case 'unknown':
      return t('status.unknown');
  }
}

function formatInterval(seconds: number): string {
  const ms = seconds * 1000;
  if (ms < MINUTE_MS) return t('settingsScheduledTasks.everySeconds', { count: seconds });
  if (ms < HOUR_MS) return t('settingsScheduledTasks.everyMinutes', { count: Math.round(ms / MINUTE_MS) });
  if (ms < DAY_MS) return t('settingsScheduledTasks.everyHours', { count: Math.round(ms / HOUR_MS) });
  return t('settingsScheduledTasks.everyDays', { count: Math.round(ms / DAY_MS) });
}

/** How often a task runs, and when. What has no single time of day reads as in the task's details. */
function formatCadence(expr: string, timezone: string | undefined): string {
  const [, minute, hour, day, weekday] = ONE_TIME_OF_DAY.exec(expr.trim()) ?? [];
  if (!minute || !hour) return formatCron(expr, timezone);
  const time = withForeignZone(`${pad2(Number(hour))}:${pad2(Number(minute))}`, timezone);
  if (weekday === '1-5') return t('settingsScheduledTasks.cadenceWeekdays', { time });
  if (weekday !== '*') return t('settingsScheduledTasks.cadenceWeekly', { time });
  if (day !== '*') return t('settingsScheduledTasks.cadenceMonthly', { time });
  return t('settingsScheduledTasks.cadenceDaily', { time });
}

/** Describes the expression in words if that is exact. Otherwise returns the expression itself. */
export function formatCron(expr: string, timezone: string | undefined): string {
  const inWords = cronLabel(expr, undefined, timezone);
  return inWords ?? t('settingsScheduledTasks.scheduleCron', { expr: withForeignZone(expr, timezone) });
}

/**
 * Machines also disable a task that has ended, which must not be shown as paused. Returns null for a task
 * that may run again.
 */
export function formatOver(task: ScheduledTask): string | null {
  switch (taskStatusOf(task)) {
    case 'completed':
      return t('settingsScheduledTasks.statusCompleted');
    case 'expired':
      return t('settingsScheduledTasks.statusExpired');
    default:
      return null;
  }
}

/** Returns an empty string for a task that has never run and has no next run. */
export function formatSecondaryLine(task: ScheduledTask, now: number): string {
  const { state, enabled } = task;
  if (state.running_since) return t('settingsScheduledTasks.running');
  const over = !enabled && formatOver(task);
  if (over) return over;
  if (enabled && state.next_run_at) return formatNextRun(state.next_run_at, now);
  if (!enabled) return t('settingsScheduledTasks.disabled');
  if (!state.last_run_at) return '';
  const outcome = t(
    state.last_status === 'success' ? 'settingsScheduledTasks.ok' : 'settingsScheduledTasks.fail',
  );
  return `${outcome} ${formatAgo(now - state.last_run_at)}`;
}

function formatNextRun(atMs: number, now: number): string {
  const ms = atMs - now;
  if (ms < 0) return t('settingsScheduledTasks.overdue');
  if (ms < MINUTE_MS) return t('settingsScheduledTasks.nextUnderMinute');
  if (ms < HOUR_MS) return t('settingsScheduledTasks.nextMinutes', { count: Math.round(ms / MINUTE_MS) });
  if (ms < DAY_MS) return t('settingsScheduledTasks.nextHours', { count: Math.round(ms / HOUR_MS) });
  return t('settingsScheduledTasks.nextAt', { time: formatMoment(atMs, { now }) });
}

function formatAgo(ms: number): string {
  if (ms < MINUTE_MS) return t('time.justNow');
  if (ms < HOUR_MS) return t('settingsScheduledTasks.minutesAgo', { count: Math.round(ms / MINUTE_MS) });
  if (ms < DAY_MS) return t('settingsScheduledTasks.hoursAgo', { count: Math.round(ms / HOUR_MS) });
  return t('settingsScheduledTasks.daysAgo', { count: Math.round(ms / DAY_MS) });
}
