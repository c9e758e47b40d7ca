/** Converts cron expressions and dates to the values of pickers, and back. */
import { pad2 } from '@/utils/clockTime';

export type CronMode = 'daily' | 'weekly' | 'monthly' | 'custom';

/** `dow` is the day of the week, with 0 for Sunday, and `dom` the day of the month. */
export type CronPickers = { mode: CronMode; hour: number; minute: number; dow: number; dom: number };

/** `date` contains what was typed, even if there is no such day. */
export type AtPickers = { date: string; hour: number; minute: number };

const DEFAULTS: CronPickers = { mode: 'custom', hour: 9, minute: 0, dow: 1, dom: 1 };

export const cronFields = (expr: string): string[] => expr.trim().split(/\s+/);

/** Returns the number at the start of the text, such as the first one of a list or range, or NaN if there is none. */
export const leadingNumber = (text: string): number => Number.parseInt(text, 10);

/**
 * Picking a time replaces the fields for minute and hour, so an expression with more than one time of day is
 * "custom". So is one with both a day of the month and a weekday, since it runs on either. The days stay unchanged
 * until another one is picked.
 */
export function parseCronExpr(text: string): CronPickers {
  const fields = cronFields(text);
  const [minuteField = '', hourField = '', domField = '', monthField = '', dowField = ''] = fields;
  const isTimed = /^\d+$/.test(minuteField) && /^\d+$/.test(hourField);
  if (fields.length !== 5 || monthField !== '*' || !isTimed) return DEFAULTS;

  const timed = { ...DEFAULTS, hour: Number(hourField), minute: Number(minuteField) };
  const [dom, dow] = [leadingNumber(domField), leadingNumber(dowField)];
  if (domField !== '*' && dowField !== '*') return timed;
  if (dowField !== '*') return Number.isNaN(dow) ? timed : { ...timed, mode: 'weekly', dow: dow % 7 };
  if (domField === '*') return { ...timed, mode: 'daily' };
  return Number.isNaN(dom) ? timed : { ...timed, mode: 'monthly', dom };
}

export function buildCron({ mode, hour, minute, dow, dom }: CronPickers): string {
  const days = { daily: '* * *', weekly: `* * ${dow}`, monthly: `${dom} * *`, custom: '* * *' };
  return `${minute} ${hour} ${days[mode]}`;
}

/**
 * Changes only the time, since the days of an expression may be something that the pickers can't show, such
 * as "1-5".
 */
export function withCronTime(expr: string, pickers: CronPickers): string {
  const fields = cronFields(expr);
  if (fields.length !== 5) return buildCron(pickers);
  return [pickers.minute, pickers.hour, ...fields.slice(2)].join(' ');
}

export function parseAtString(text: string): AtPickers {
  const [, date = '', hour = '9', minute = '0'] = /^(.*)T(\d\d):(\d\d)/.exec(text) ?? [];
  return { date, hour: Number(hour), minute: Number(minute) };
}

/**
 * Returns a valid calendar day as "2026-03-01", also from "2026-3-1". Returns null for anything else, such as
 * 31 February.
 */
export function readDate(text: string): string | null {
  const [, year = '', month = '', day = ''] = /^\s*(\d{4})-(\d\d?)-(\d\d?)\s*$/.exec(text) ?? [];
  const date = `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
  const read = new Date(`${date}T00:00Z`);
  // Some JavaScript engines turn a day beyond the month's end into one of the next month.
  return !Number.isNaN(read.getTime()) && read.toISOString().startsWith(date) ? date : null;
}

export function buildAt({ date, hour, minute }: AtPickers): string {
  return `${readDate(date) ?? date}T${pad2(hour)}:${pad2(minute)}:00`;
}
