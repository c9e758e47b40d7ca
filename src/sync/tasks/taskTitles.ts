/** The titles of tasks and threads that have none of their own yet. */
import { t } from '@/text';
import { isUntitledChatSentinel } from '../session/untitledChat';

/** Machines write this title, in Chinese, whatever the interface speaks. */
const PLACEHOLDER = '新任务';
const PLACEHOLDER_PATTERN = /^新任务 (?:\d\d|--):(?:\d\d|--)$/;

/** A machine that did not know the time writes "--:--". The time of creation stands in for it. */
export function displayTaskTitle(title: string, createdAtMs?: number | null, timeZone?: string): string {
  if (isUntitledChatSentinel(title)) return t('session.untitledChat');
  const isPlaceholder = PLACEHOLDER_PATTERN.test(title.trim());
  return isPlaceholder && createdAtMs && Number.isFinite(createdAtMs)
    ? `${PLACEHOLDER} ${clockTime(createdAtMs, timeZone)}`
    : title;
}

/** `mapTitle` cleans a raw title, or gives an empty text when it has nothing better. */
export function threadDisplayTitle(
  { title, createdAt }: { title: string; createdAt?: number | null },
  mapTitle: (title: string) => string,
  timeZone?: string,
): string {
  return displayTaskTitle(mapTitle(title) || title, createdAt, timeZone);
}

function clockTime(atMs: number, timeZone: string | undefined): string {
  // With `hour12: false` some engines write midnight as 24.
  return new Intl.DateTimeFormat('en-GB', {
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
    timeZone,
  }).format(atMs);
}
