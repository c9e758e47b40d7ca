/**
 * Days and times for people, as the current language writes them. Hours always count to 24, since most times in the app
 * stand alone as "20:56".
 */
import { clockTime } from '@/utils/clockTime';
import { getCurrentLanguage } from './index';

type Options = {
  now?: number;
  /** The device's own if it is left out. An unknown one throws a `RangeError`. */
  timeZone?: string;
};

const DAY = { month: 'short', day: 'numeric' } as const;
const DAY_OF_YEAR = { ...DAY, year: 'numeric' } as const;
const TIME = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;

const formats = new Map<string, Intl.DateTimeFormat>();

/** Such as "Dec 27", and "Dec 27, 2025" of another year. Empty for what is no date. */
export function formatDay(at: number, { now = Date.now(), timeZone }: Options = {}): string {
  return format(at, isSameYear(at, now, timeZone) ? DAY : DAY_OF_YEAR, timeZone);
}

/** Such as "Dec 27, 20:56", with the year if it is another. Empty for what is no date. */
export function formatMoment(at: number, { now = Date.now(), timeZone }: Options = {}): string {
  return format(at, { ...(isSameYear(at, now, timeZone) ? DAY : DAY_OF_YEAR), ...TIME }, timeZone);
}

/** For lists: today's as "20:56", earlier ones as their day. Empty for what is no date. */
export function formatTimeOrDay(at: number, now = Date.now()): string {
  const date = new Date(at);
  return date.toDateString() === new Date(now).toDateString() ? clockTime(date) : formatDay(at, { now });
}

/** Today's as "20:56", earlier ones with their day as well. Empty for what is no date. */
export function formatTimeOrMoment(at: number, now = Date.now()): string {
  const date = new Date(at);
  return date.toDateString() === new Date(now).toDateString() ? clockTime(date) : formatMoment(at, { now });
}

function isSameYear(at: number, now: number, timeZone: string | undefined): boolean {
  return format(at, { year: 'numeric' }, timeZone) === format(now, { year: 'numeric' }, timeZone);
}

function format(at: number, style: Intl.DateTimeFormatOptions, timeZone: string | undefined): string {
  if (Number.isNaN(new Date(at).getTime())) return '';
  const language = getCurrentLanguage();
  // A format keeps the device's zone of its making, which changes on a journey.
  const zone = timeZone ?? new Date(at).getTimezoneOffset();
  const key = [language, zone, ...Object.keys(style)].join(' ');
  let known = formats.get(key);
  if (!known) {
    known = new Intl.DateTimeFormat(language, { ...style, timeZone });
    formats.set(key, known);
  }
  return known.format(at);
}
