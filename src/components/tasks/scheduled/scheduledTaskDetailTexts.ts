/** Texts for the details of a task. */

import { type ScheduledTask, taskLastSessionId } from '@/sync/ops/scheduledTasks';
import type { Session, StorageState } from '@/sync/store/types';
import { momentLabel, onceLabel } from '@/sync/tasks/cronLabel';
import { t } from '@/text';
import { formatCron } from './scheduledTaskTexts';

const SESSION_ID = /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/i;

/** Returns the conversation of the last real run. Older machines mention it only in the run's message. */
export function getLastRunSessionId(state: ScheduledTask['state']): string | null {
  return taskLastSessionId(state) || (SESSION_ID.exec(state.last_result_summary ?? '')?.[0] ?? null);
}

/** Returns the conversation of the run under way, which the task names only once it has ended. */
export function runningSessionId(
  { id, state }: Pick<ScheduledTask, 'id' | 'state'>,
  machineId: string,
  sessions: StorageState['sessions'],
): string | null {
  if (!state.running_since) return null;
  const ended = new Set(state.outcomes.map(({ session_id }) => session_id));
  let newest: Session | null = null;
  for (const session of sessions.values()) {
    const { scheduledTaskId, machineId: runsOn } = session.metadata ?? {};
    if (scheduledTaskId !== id || runsOn !== machineId || ended.has(session.id)) continue;
    if (!newest || session.createdAt > newest.createdAt) newest = session;
  }
  return newest?.id ?? null;
}

export function formatTaskType(type: string | undefined): string {
  if (type === 'loop') return t('settingsScheduledTasks.taskTypeLoop');
  if (type === 'script') return t('settingsScheduledTasks.taskTypeScript');
  return t('settingsScheduledTasks.taskTypeStandalone');
}

export function formatLastStatus(status: string | null | undefined): string {
  switch (status) {
    case 'success':
      return t('settingsScheduledTasks.ok');
    case 'failed':
      return t('settingsScheduledTasks.fail');
    case 'running':
      return t('settingsScheduledTasks.running');
    default:
      return status || t('settingsScheduledTasks.none');
  }
}

export function formatDetailSchedule({
  schedule,
  timezone,
}: Pick<ScheduledTask, 'schedule' | 'timezone'>): string {
  switch (schedule.kind) {
    case 'at':
      return t('settingsScheduledTasks.scheduleOneTime', { time: onceLabel(schedule.at, timezone) });
    case 'every': {
      const { every_seconds, anchor } = schedule;
      const interval = formatSpan(every_seconds);
      return t('settingsScheduledTasks.scheduleRecurring', {
        interval,
        anchor: typeof anchor === 'string' ? onceLabel(anchor, timezone) : '',
      }).trim();
    }
    case 'cron':
      return formatCron(schedule.expr, timezone);
    case 'manual':
      return t('settingsScheduledTasks.scheduleManual');
    case 'unknown':
      return t('status.unknown');
  }
}

function formatSpan(seconds: number): string {
  if (seconds < 60) return t('settingsScheduledTasks.seconds', { count: seconds });
  if (seconds < 3600) return t('settingsScheduledTasks.minutes', { count: Math.round(seconds / 60) });
  if (seconds < 86_400) return t('settingsScheduledTasks.hours', { count: Math.round(seconds / 3600) });
  return t('settingsScheduledTasks.days', { count: Math.round(seconds / 86_400) });
}

export function formatTaskTime(atMs: number | null | undefined, timeZone: string | undefined): string {
  return atMs ? momentLabel(atMs, timeZone) : t('settingsScheduledTasks.none');
}
