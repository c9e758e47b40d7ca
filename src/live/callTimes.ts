import { t } from '@/text';
import { clockTime } from '@/utils/clockTime';

/** Today the time of day alone, before it the month and the day as well. */
export function formatCallTime(at: number, now = Date.now()): string {
  const date = new Date(at);
  const time = clockTime(date);
  const isToday = date.toDateString() === new Date(now).toDateString();
  return isToday ? time : `${date.getMonth() + 1}/${date.getDate()} ${time}`;
}

/** In whole seconds. */
export function formatDuration(length: number): string {
  return t('i18nLive.duration', { minutes: Math.floor(length / 60), seconds: length % 60 });
}
