/** Cron expressions and dates, as pickers read and write them. */
import { pad2 } from '@/utils/clockTime';

export type CronMode = 'daily' | 'weekly' | 'monthly' | 'custom';

/** `dow` is the day of the week, of which 0 is Sunday, and `dom` that of the month. */
export type CronPickers = { mode: CronMode; hour: number; minute: number; dow: number; dom: number };

export type AtPickers = { date: string; hour: number; minute: number };

const DEFAULTS: CronPickers = { mode: 'custom', hour: 9, minute: 0, dow: 1, dom: 1 };

export const cronFields = (expr: string): string[] => expr.trim().split(/\s+/);

/** What the text begins with: a list or a range reads as its first number. NaN when that is none. */
export const leadingNumber = (text: string): number => Number.parseInt(text, 10);

export function parseCronExpr(text: string): CronPickers {
  const fields = cronFields(text);
  const [minuteField = '', hourField = '', domField = '', monthField = '', dowField = ''] = fields;
  const [minute, hour] = [leadingNumber(minuteField), leadingNumber(hourField)];
  if (fields.length !== 5 || monthField !== '*' || Number.isNaN(minute + hour)) return DEFAULTS;

  const timed = { ...DEFAULTS, hour, minute };
  const [dom, dow] = [leadingNumber(domField), leadingNumber(dowField)];
  if (dowField !== '*') return Number.isNaN(dow) ? timed : { ...timed, mode: 'weekly', dow };
  if (domField === '*') return { ...timed, mode: 'daily' };
  return Number.isNaN(dom) ? timed : { ...timed, mode: 'monthly', dom };
}

export function buildCron({ mode, hour, minute, dow, dom }: CronPickers): string {
  const days = { daily: '* * *', weekly: `* * ${dow}`, monthly: `${dom} * *`, custom: '* * *' };
  return `${minute} ${hour} ${days[mode]}`;
}

/** Changes only the time: the days of an expression may say more than the pickers can, such as "1-5". */
export function withCronTime(expr: string, pickers: CronPickers): string {
  const fields = cronFields(expr);
  if (fields.length !== 5) return buildCron(pickers);
  return [pickers.minute, pickers.hour, ...fields.slice(2)].join(' ');
}

export function parseAtString(text: string): AtPickers {
  const [, date = '', hour = '9', minute = '0'] = /^(\d{4}-\d\d-\d\d)T(\d\d):(\d\d)/.exec(text) ?? [];
  return { date, hour: Number(hour), minute: Number(minute) };
}

export const isWholeDate = (text: string): boolean => /^\d{4}-\d\d-\d\d$/.test(text);

export function buildAt({ date, hour, minute }: AtPickers): string {
  return `${date}T${pad2(hour)}:${pad2(minute)}:00`;
}
