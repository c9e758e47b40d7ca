/** Days, times and spans in words, all in the local time zone. */
import { t } from '@/text';
import { formatDay, formatMoment } from '@/text/formatMoment';
import { clockTime } from '@/utils/clockTime';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

export function startOfDay(atMs: number): number {
  return new Date(atMs).setHours(0, 0, 0, 0);
}

export function dayLabel(atMs: number, now = Date.now()): string {
  return nearDay(atMs, now) ?? formatDay(atMs, { now });
}

export function dayAndTimeLabel(atMs: number, now = Date.now()): string {
  const day = nearDay(atMs, now);
  return day ? `${day} ${clockTime(new Date(atMs))}` : formatMoment(atMs, { now });
}

function nearDay(atMs: number, now: number): string | null {
  const [day, today] = [startOfDay(atMs), startOfDay(now)];
  if (day === today) return t('i18nFinal.today');
  // Days of 23 and 25 hours have the neighbouring midnights elsewhere, but noon is always inside the day.
  if (day === startOfDay(today - 12 * HOUR_MS)) return t('i18nFinal.yesterday');
  if (day === startOfDay(today + 36 * HOUR_MS)) return t('i18nFinal.tomorrow');
  return null;
}

export function elapsedLabel(startMs: number, now = Date.now()): string {
  const minutes = Math.floor((now - startMs) / MINUTE_MS);
  if (minutes < 1) return t('i18nFinal.justStarted');
  if (minutes < 60) return t('i18nFinal.elapsedMinutes', { count: minutes });
  const hours = Math.floor(minutes / 60);
  return hours < 24
    ? t('i18nFinal.elapsedHours', { hours, minutes: minutes % 60 })
    : t('i18nFinal.elapsedDays', { count: Math.floor(hours / 24) });
}

/** Newest day first. Within a day, the items keep their order. */
export function groupByDay<Item extends { atMs: number }>(
  items: readonly Item[],
  now = Date.now(),
): { label: string; items: Item[] }[] {
  const days = new Map<number, Item[]>();
  for (const item of items) {
    const day = startOfDay(item.atMs);
    const sameDay = days.get(day);
    if (sameDay) sameDay.push(item);
    else days.set(day, [item]);
  }
  return [...days]
    .sort(([a], [b]) => b - a)
    .map(([day, ofDay]) => ({ label: dayLabel(day, now), items: ofDay }));
}
