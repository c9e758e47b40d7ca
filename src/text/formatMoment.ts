/**
 * Days and times for people, as the current language writes them. Hours always count to 24, since most times in the app
 * stand alone as "20:56".
 */
import { clockTime } from '@/utils/clockTime';
import { getCurrentLanguage } from './index';

/** In epoch milliseconds, or in ISO's form. */
type Moment = number | string | Date;

type Options = {
  now?: number;
  /** The device's own if it is left out. An unknown one throws a `RangeError`. */
  timeZone?: string;
};

const DAY = { month: 'short', day: 'numeric' } as const;
const TIME = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;
const YEAR = { year: 'numeric' } as const;
const STYLES = {
  day: DAY,
  dayOfYear: { ...DAY, ...YEAR },
  moment: { ...DAY, ...TIME },
  momentOfYear: { ...DAY, ...YEAR, ...TIME },
  year: YEAR,
} as const satisfies Record<string, Intl.DateTimeFormatOptions>;

const MINUTE_MS = 60_000;

/** Making a format costs as much as using it a hundred times. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** Such as "Dec 27", and "Dec 27, 2025" of another year. Empty for what is no date. */
export function formatDay(at: Moment, { now = Date.now(), timeZone }: Options = {}): string {
  return format(at, isSameYear(at, now, timeZone) ? 'day' : 'dayOfYear', timeZone);
}

/** Such as "Dec 27, 20:56", with the year if it is another. Empty for what is no date. */
export function formatMoment(at: Moment, { now = Date.now(), timeZone }: Options = {}): string {
  return format(at, isSameYear(at, now, timeZone) ? 'moment' : 'momentOfYear', timeZone);
}

/** For lists: today's as "20:56", others as their day. Empty for what is no date. */
export function formatTimeOrDay(at: Moment, now = Date.now()): string {
  return isToday(at, now) ? clockTime(new Date(at)) : formatDay(at, { now });
}

/** Today's as "20:56", others with their day as well. Empty for what is no date. */
export function formatTimeOrMoment(at: Moment, now = Date.now()): string {
  return isToday(at, now) ? clockTime(new Date(at)) : formatMoment(at, { now });
}

/** For texts that say "today" before the time. */
export function isToday(at: Moment, now = Date.now()): boolean {
  const [date, today] = [new Date(at), new Date(now)];
  return date.getDate() === today.getDate() && date.getMonth() === today.getMonth() && isSameYear(at, now);
}

function isSameYear(at: Moment, now: Moment, timeZone?: string): boolean {
  return timeZone
    ? format(at, 'year', timeZone) === format(now, 'year', timeZone)
    : new Date(at).getFullYear() === new Date(now).getFullYear();
}

function format(at: Moment, style: keyof typeof STYLES, timeZone?: string): string {
  const date = new Date(at);
  // A format would keep the device's zone of its making, which changes on a journey. So the zone of the device is left
  // out, and the time moved instead.
  if (!timeZone) date.setTime(date.getTime() - date.getTimezoneOffset() * MINUTE_MS);
  if (Number.isNaN(date.getTime())) return '';
  const language = getCurrentLanguage();
  const key = `${language} ${style} ${timeZone}`;
  let known = formats.get(key);
  if (!known) {
    known = new Intl.DateTimeFormat(language, { ...STYLES[style], timeZone: timeZone || 'UTC' });
    formats.set(key, known);
  }
  const text = known.format(date);
  // The platforms' data lack the ordinal that French writes for the first of a month.
  return language === 'fr' ? text.replace(/^1 /, '1er ') : text;
}
