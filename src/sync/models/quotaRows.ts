/** One row for each limit of a quota, and the line that sums them up. They show what is used, not what is left. */
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';
import { clockTime } from '@/utils/clockTime';
import { QUOTA_WINDOW_MINUTES } from './vendorQuota';

export type QuotaRow = {
  key: string;
  name: string;
  /** The name in the summary. */
  short: string;
  usedPercent: number;
  /** 0 for the limit of a single model. */
  lengthMins: number;
  /** Epoch seconds, or a date as text. */
  resetsAt?: number | string;
  /** How much of what is used comes back at the reset. */
  restorePercent?: number;
  /** Set on the limit of a single model. */
  model?: string;
};

export type QuotaSummary = { text: string; red: boolean; retry?: boolean };

const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;
const DAY_MINS = 1440;
const HOURS_AS_SPAN_MINS = 360;
const RED_BAR_PERCENT = 90;

/** Limits of single models, which vendors list among the windows. */
export const MODEL_WINDOWS: ReadonlyMap<string, string> = new Map([
  ['weeklyOpus', 'Claude Opus'],
  ['weeklySonnet', 'Claude Sonnet'],
]);

export function windowLengthMins(key: string, givenMins = 0): number {
  if (givenMins > 0) return givenMins;
  const [, minutes] = /^window_(\d+)m$/.exec(key) ?? [];
  if (minutes !== undefined) return Number(minutes);
  return key === 'daily' ? DAY_MINS : (QUOTA_WINDOW_MINUTES.get(key) ?? 0);
}

/**
 * Null for a window of unknown length that has no name of its own.
 * @param hasModelLimits whether other windows limit single models, so that this one must say that it doesn't
 */
export function windowNames(
  key: string,
  lengthMins: number,
  hasModelLimits: boolean,
): { name: string; short: string } | null {
  const same = (name: string) => ({ name, short: name });
  const modelName = MODEL_WINDOWS.get(key);
  if (modelName) return same(modelName);
  switch (key) {
    case 'fiveHour':
      return { name: t('modelV4.qFiveHour'), short: t('modelV4.qFiveHourShort') };
    case 'daily':
      return { name: t('modelV4.qDaily'), short: t('modelV4.qDailyShort') };
    case 'weekly': {
      const name = hasModelLimits ? t('modelV4.qWeeklyAll') : t('modelV4.qWeekly');
      return { name, short: t('modelV4.qWeeklyShort') };
    }
    case 'monthly':
      return { name: t('modelV4.qMonthly'), short: t('modelV4.qMonthlyShort') };
    case 'weeklyOauthApps':
      return same(t('modelV4.qOauthApps'));
    case 'mcpMonthly':
      return same(t('modelV4.qMcpMonthly'));
    case 'overage':
      return same(t('modelV4.qOverage'));
  }
  if (lengthMins <= 0) return null;
  if (lengthMins % DAY_MINS === 0) {
    const n = lengthMins / DAY_MINS;
    return { name: t('modelV4.qDays', { n }), short: t('modelV4.qDaysShort', { n }) };
  }
  const n = Math.max(1, Math.round(lengthMins / 60));
  return { name: t('modelV4.qHours', { n }), short: t('modelV4.qHoursShort', { n }) };
}

/** Such as "in 42 min", "tomorrow 09:05" or "next Tue 09:05". Null without a time, or once it has passed. */
export function formatResetTime(resetsAt: QuotaRow['resetsAt'], now = Date.now()): string | null {
  if (resetsAt === undefined || resetsAt === '') return null;
  const moment = new Date(typeof resetsAt === 'number' ? resetsAt * 1000 : resetsAt);
  const leftMs = moment.getTime() - now;
  if (!(leftMs > 0)) return null;
  const minutes = Math.max(1, Math.round(leftMs / MINUTE_MS));
  if (minutes < 60) return t('modelV4.qInMinutes', { n: minutes });
  if (minutes < HOURS_AS_SPAN_MINS) return t('modelV4.qInHours', { n: Math.round(minutes / 60) });

  const time = clockTime(moment);
  const today = new Date(now);
  const daysApart = dayNumber(moment) - dayNumber(today);
  if (daysApart === 0) return t('modelV4.qToday', { time });
  if (daysApart === 1) return t('modelV4.qTomorrow', { time });

  const day = t('modelV4.qWeekdays').split(' ')[moment.getDay()] ?? '';
  const weeksApart = (dayNumber(mondayOf(moment)) - dayNumber(mondayOf(today))) / 7;
  if (weeksApart === 0) return t('modelV4.qWeekday', { day, time });
  if (weeksApart === 1) return t('modelV4.qNextWeekday', { day, time });
  return t('modelV4.qDate', { time: formatMoment(moment, { now }) });
}

/** What happens to a limit next. */
export function windowSubline(row: QuotaRow, now = Date.now()): string | null {
  const time = formatResetTime(row.resetsAt, now);
  const percent = restoreShare(row);
  if (!time || percent === 0) return null;
  return percent === null ? t('modelV4.qResets', { time }) : t('modelV4.qRestores', { percent, time });
}

export function windowReading(row: QuotaRow): { text: string; red: boolean } {
  const value = usedShare(row);
  return value === 100
    ? { text: t('modelV4.qUsedUp'), red: true }
    : { text: t('modelV4.qUsed', { value }), red: false };
}

/** Widths in percent of the bar. The light part comes back at the next reset. */
export function barSegments(row: QuotaRow): { solid: number; light: number; red: boolean } {
  const used = usedShare(row);
  const light = Math.min(restoreShare(row) ?? 0, used);
  return { solid: used - light, light, red: used >= RED_BAR_PERCENT };
}

/** A limit that is used up stops the user, and so comes first; then the one that covers most. */
export function summaryOf(rows: readonly QuotaRow[], now = Date.now()): QuotaSummary | null {
  const usedUp = rows.find((row) => usedShare(row) === 100);
  if (usedUp) {
    const line = windowSubline(usedUp, now);
    const name = usedUp.short;
    const text = line
      ? t('modelV4.qSummaryUsedUp', { name, line })
      : t('modelV4.qSummaryUsedUpBare', { name });
    return { text, red: true };
  }
  const general = rows.filter(({ key, model }) => model === undefined && key !== 'overage');
  const headline =
    general.find(({ key }) => key === 'weekly') ??
    firstGreatest(general, ({ lengthMins }) => lengthMins) ??
    firstGreatest(rows, ({ usedPercent }) => usedPercent);
  if (!headline) return null;
  const text = t('modelV4.qSummaryUsed', { name: headline.short, value: usedShare(headline) });
  return { text, red: false };
}

function firstGreatest(rows: readonly QuotaRow[], by: (row: QuotaRow) => number): QuotaRow | undefined {
  return [...rows].sort((a, b) => by(b) - by(a))[0];
}

function usedShare({ usedPercent }: QuotaRow): number {
  return asPercent(usedPercent) ?? 0;
}

function restoreShare({ restorePercent }: QuotaRow): number | null {
  return asPercent(restorePercent);
}

function asPercent(value: number | undefined): number | null {
  return Number.isFinite(value) ? Math.min(100, Math.max(0, Math.round(value ?? 0))) : null;
}

/** Counts calendar days, so that a change of the clocks doesn't matter. */
function dayNumber(date: Date): number {
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS;
}

function mondayOf(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() - ((date.getDay() + 6) % 7));
}
