/** Calendar days such as "2026-03-01", without a time or a time zone. */
import type { LanguageCode } from '@/text/languageCodes';
import { pad2 } from '@/utils/clockTime';

const DAY_MS = 24 * 60 * 60 * 1000;
const WEEKS_SHOWN = 6;
const WEEK = [0, 1, 2, 3, 4, 5, 6] as const;

/** In all other languages, the week begins on Monday. */
const SUNDAY_FIRST: ReadonlySet<LanguageCode> = new Set(['en', 'ja', 'ko', 'pt', 'zh-Hant']);

export const today = (now = new Date()): string =>
  `${now.getFullYear()}-${pad2(now.getMonth() + 1)}-${pad2(now.getDate())}`;

/** Returns the weekdays in display order, with 0 for Sunday. */
export function weekdaysFor(language: LanguageCode): number[] {
  const first = SUNDAY_FIRST.has(language) ? 0 : 1;
  return WEEK.map((day) => (first + day) % WEEK.length);
}

export const daysLater = (day: string, days: number): string => dayOf(Date.parse(day) + days * DAY_MS);

/** Returns the same day of another month, or that month's last day if it is shorter. */
export function monthsLater(day: string, months: number): string {
  const date = new Date(firstOfMonth(day));
  date.setUTCMonth(date.getUTCMonth() + months);
  const first = dayOf(date.getTime());
  date.setUTCMonth(date.getUTCMonth() + 1, 0);
  return first.slice(0, -2) + pad2(Math.min(Number(day.slice(-2)), date.getUTCDate()));
}

/** Returns the weeks of the day's month, always the same number of them. Null stands for a day of another month. */
export function weeksOfMonth(day: string, weekdays: readonly number[]): (string | null)[][] {
  const first = firstOfMonth(day);
  const before = weekdays.indexOf(new Date(first).getUTCDay());
  return Array.from({ length: WEEKS_SHOWN }, (_, week) =>
    weekdays.map((_weekday, index) => {
      const shown = daysLater(first, week * weekdays.length + index - before);
      return firstOfMonth(shown) === first ? shown : null;
    }),
  );
}

const firstOfMonth = (day: string) => `${day.slice(0, -2)}01`;

const dayOf = (atMs: number) => new Date(atMs).toISOString().slice(0, 10);
