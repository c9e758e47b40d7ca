/** A year of token use as a calendar: one column a week, Sunday to Saturday. */
import { type LanguageCode, t } from '@/text';
import { pad2 } from '@/utils/clockTime';
import { type LocalUsageRecord, totalTokens } from './localUsage';

/** The date is a local one, as "YYYY-MM-DD". */
export type HeatmapDay = { date: string; totalTokens: number };

export type HeatmapCell = { date: Date; key: string; value: number };

export type MonthLabel = {
  weekIndex: number;
  label: string;
  /** The current month, whose label stands flush with the end. */
  isLast: boolean;
};

export type HeatmapGrid = {
  weeks: HeatmapCell[][];
  /** The largest value, and at least 1. */
  max: number;
  monthLabels: MonthLabel[];
};

const WEEKS = 53;
const WEEK_DAYS = 7;
const DAY_MS = 86_400_000;
const FAINTEST = 0.22;

export function toHeatmapDays(record: LocalUsageRecord | null | undefined): HeatmapDay[] {
  return record?.byDay.map((day) => ({ date: day.date, totalTokens: totalTokens(day) })) ?? [];
}

/** The last column is the current week, with the days that are still to come. */
export function buildHeatmap(
  days: readonly HeatmapDay[],
  language: LanguageCode,
  now = new Date(),
): HeatmapGrid {
  const tokensOf = new Map(days.map(({ date, totalTokens: tokens }) => [date, tokens]));
  const toSaturday = WEEK_DAYS - 1 - now.getDay();
  const cell = (index: number): HeatmapCell => {
    const fromToday = toSaturday + 1 - WEEKS * WEEK_DAYS + index;
    // Days are counted by the calendar: where clocks change, a day has 23 or 25 hours.
    const date = new Date(now.getFullYear(), now.getMonth(), now.getDate() + fromToday);
    const key = localDateKey(date);
    return { date, key, value: tokensOf.get(key) ?? 0 };
  };
  const weeks = Array.from({ length: WEEKS }, (_, week) =>
    Array.from({ length: WEEK_DAYS }, (_, day) => cell(week * WEEK_DAYS + day)),
  );
  const max = Math.max(1, ...weeks.flat().map(({ value }) => value));
  return { weeks, max, monthLabels: monthLabels(weeks, language, now) };
}

/** Every other month in the week of its first day, and the current one. */
function monthLabels(weeks: readonly HeatmapCell[][], language: LanguageCode, now: Date): MonthLabel[] {
  const month = new Intl.DateTimeFormat(language, { month: 'short' });
  const marks = weeks
    .flatMap((week, weekIndex) => {
      const early = week.find(({ date }) => date.getDate() <= WEEK_DAYS);
      return early
        ? [{ weekIndex, label: t('i18nSettings.monthBoundary', { month: month.format(early.date) }) }]
        : [];
    })
    .filter(({ label }, index, all) => label !== all[index - 1]?.label);
  const current = t('i18nSettings.currentMonth', { month: month.format(now) });
  const currentMark = marks.findLast(({ label }) => label === current);
  const kept = marks.filter((mark, index) => index % 2 === 0 || mark === currentMark);
  return kept.map((mark) => ({ ...mark, isLast: mark === kept.at(-1) && mark.label === current }));
}

/** How many days in a row brought tokens. One that ended yesterday still counts. */
export function computeStreaks(days: readonly HeatmapDay[], now = new Date()): { current: number } {
  const active = days.filter(({ totalTokens: tokens }) => tokens > 0).map(({ date }) => date);
  const dates = [...new Set(active)].sort().reverse().map(parseDay);
  const [latest] = dates;
  if (!latest || dayDiff(now, latest) > 1) return { current: 0 };
  const gap = dates.findIndex((date, index) => {
    const earlier = dates[index + 1];
    return !earlier || dayDiff(date, earlier) !== 1;
  });
  return { current: gap + 1 };
}

/** On a logarithmic scale, so that quiet days still show beside the busiest. An empty cell has a colour of its own. */
export function heatOpacity(value: number, max: number): number {
  if (value <= 0) return 1;
  return FAINTEST + (Math.log(1 + value) / Math.log(1 + max)) * (1 - FAINTEST);
}

export function localDateKey(date: Date): string {
  return `${date.getFullYear()}-${pad2(date.getMonth() + 1)}-${pad2(date.getDate())}`;
}

/** `new Date` itself would read the text as midnight in Greenwich. */
export function parseDay(key: string): Date {
  const [year = 0, month = 1, day = 1] = key.split('-').map(Number);
  return new Date(year, month - 1, day);
}

/** Whole calendar days from `b` to `a`, whatever their times. */
export function dayDiff(a: Date, b: Date): number {
  const midnight = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate());
  return Math.round((midnight(a) - midnight(b)) / DAY_MS);
}
