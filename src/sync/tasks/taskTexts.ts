/** The small texts of task rows: their status, time and badge. */
import { t } from '@/text';
import { formatDay, isToday } from '@/text/formatMoment';
import { clockTime } from '@/utils/clockTime';
import type { TaskRow } from './taskList';
import { displayTaskTitle } from './taskTitles';
import type { WobbaWorkItemDisplay, WorkItemThread } from './workItemRecords';

/**
 * Kept apart from the wording, so that the choice of form can be checked without translated texts.
 */
export type TaskTimeParts =
  { kind: 'justNow' } | { kind: 'minutes' | 'hours'; count: number } | { kind: 'clock'; text: string };

const TASK_BADGE_MAX = 99;
const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
/** Beyond these the clock says more. */
const HOURS_MAX = 6;

/** The parts are in the device's own time zone. */
export function taskTimeParts(atMs: number, nowMs: number): TaskTimeParts {
  // A time slightly ahead, as from a machine whose clock runs fast, counts as now.
  const passed = Math.max(0, nowMs - atMs);
  if (passed < MINUTE_MS) return { kind: 'justNow' };
  // Comes before the check of the day: at 00:10, something from 23:50 still reads as 20 minutes
  // ago.
  if (passed < HOUR_MS) return { kind: 'minutes', count: Math.floor(passed / MINUTE_MS) };
  // Comes before the hours: at 02:00, something from 23:00 is three hours old but gets its day.
  if (!isToday(atMs, nowMs)) return { kind: 'clock', text: formatDay(atMs, { now: nowMs }) };
  // Rounded down, so 5 hours and 59 minutes count as 5. From 6 hours on, the clock time is shown.
  if (passed < HOURS_MAX * HOUR_MS) return { kind: 'hours', count: Math.floor(passed / HOUR_MS) };
  return { kind: 'clock', text: clockTime(new Date(atMs)) };
}

export function taskTimeLabel(atMs: number | null | undefined, nowMs: number): string {
  // 0 stands for an unknown time here. Items built from a session's plan have it, and without
  // threads or cards their rows show no time at all.
  if (!atMs) return '';
  const parts = taskTimeParts(atMs, nowMs);
  switch (parts.kind) {
    case 'justNow':
      return t('time.justNow');
    case 'minutes':
      return t('time.minutesAgo', { count: parts.count });
    case 'hours':
      return t('time.hoursAgo', { count: parts.count });
    case 'clock':
      return parts.text;
  }
}

/**
 * 99 is still written out and 100 becomes '99+'. Zero and below give an empty text.
 */
export function taskBadgeLabel(count: number): string {
  if (count <= 0) return '';
  return count > TASK_BADGE_MAX ? `${TASK_BADGE_MAX}+` : String(count);
}

export function taskThreadTitle({
  title,
  createdAtMs,
}: Pick<WorkItemThread, 'title' | 'createdAtMs'>): string {
  return displayTaskTitle(title, createdAtMs);
}

/**
 * The more telling label wins: an item's display, then the state of a thread. A card goes by its
 * open count, which is 0 once it is answered. The last line serves an item without a display or a
 * thread row without a thread.
 */
export function taskStatusLabel({ kind, display, threads, openCardCount, done }: TaskRow): string {
  const [thread] = threads;
  if (kind === 'item' && display) return displayLabel(display);
  if (kind === 'thread' && thread) return threadStateLabel(thread.state);
  if (kind === 'card') return openCardCount > 0 ? t('i18nSession.wiNeedsYou') : t('i18nSession.wiDone');
  return done ? t('i18nSession.wiDone') : t('i18nSession.wiInProgress');
}

/**
 * Without a default branch, strict null checks make the compiler object when a new display has no
 * label. The same holds for threadStateLabel.
 */
export function displayLabel(display: WobbaWorkItemDisplay): string {
  switch (display) {
    case 'needs_you':
      return t('i18nSession.wiNeedsYou');
    case 'running':
      return t('i18nSession.wiRunning');
    case 'review':
      return t('i18nSession.wiReview');
    case 'failed':
      return t('i18nSession.wiFailed');
    case 'stopped':
      return t('i18nSession.wiStopped');
    case 'waiting_external':
      return t('i18nSession.wiWaitingExternal');
    case 'in_progress':
      return t('i18nSession.wiInProgress');
    case 'todo':
      return t('i18nSession.wiTodo');
    case 'done':
      return t('i18nSession.wiDone');
  }
}

export function threadStateLabel(state: WorkItemThread['state']): string {
  switch (state) {
    case 'running':
      return t('i18nSession.wiThreadRunning');
    case 'handed_back':
      return t('i18nSession.wiThreadHandedBack');
    case 'failed':
      return t('i18nSession.wiThreadFailed');
    case 'stopped':
      return t('i18nSession.wiThreadStopped');
    case 'closed':
      return t('i18nSession.wiThreadClosed');
    case 'unknown':
      return t('i18nSession.wiThreadUnknown');
  }
}

/** What a list's last row says while there is more to load. Some machines don't tell how much: the count is then 0. */
export function moreLabel(count: number, { loading, failed }: { loading: boolean; failed: boolean }): string {
  // Loading comes before failure, so a new attempt after a failed one shows as loading.
  if (loading) return t('i18nSession.progressLoadingMore');
  if (failed) return t('i18nSession.progressLoadFailed');
  return count > 0 ? t('i18nSession.progressMore', { count }) : t('chatList.loadOlder');
}
