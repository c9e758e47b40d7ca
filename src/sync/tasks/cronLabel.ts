/** When a schedule runs, in words. */
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';
import { clockTime, pad2 } from '@/utils/clockTime';
import { hasOffset, isTimeZone, withForeignZone } from '@/utils/timeZone';

const DAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;
const LEAP_YEAR = 2024;
/** An ISO date and time, often with a space in place of the "T". */
const DAY_THEN_TIME = /^(\d{4}-\d\d-\d\d)[ T](?=\d)/;

/**
 * Null for a schedule that takes more words than these, such as one of several hours: show its expression then.
 * `timeZone` is the one in which it counts, and is named when it isn't this device's.
 */
export function cronLabel(expression: string, now: Date = new Date(), timeZone?: string): string | null {
  const fields = expression.trim().split(/\s+/);
  const [minute = '', hour = '', day = '', month = '', weekday = ''] = fields;
  if (fields.length !== 5) return null;

  const daily = day === '*' && month === '*' && weekday === '*';
  const everyMinutes = hour === '*' && stepOf(minute, 60);
  if (daily && everyMinutes) return t('i18nWobba.everyMinutes', { count: everyMinutes });
  const everyHours = minute === '0' && stepOf(hour, 24);
  if (daily && everyHours) return t('i18nWobba.everyHours', { count: everyHours });
  if (!isNumber(minute, 59) || !isNumber(hour, 23)) return null;

  const inZone = (text: string) => withForeignZone(text, timeZone, now.getTime());
  const clock = `${pad2(Number(hour))}:${pad2(Number(minute))}`;
  const time = inZone(clock);
  if (daily) return t('i18nWobba.daily', { time });
  if (weekday === '*' && isNumber(day, 31)) {
    if (month === '*') return t('i18nWobba.monthly', { day: Number(day), time });
    if (!isNumber(month, 12)) return null;
    // In another time zone it may already be tomorrow.
    const near = time === clock && nearDay(Number(month), Number(day), clock, now);
    if (near) return `${t(`i18nWobba.${near}`)} ${clock}`;
    const date = yearlyDate(Number(month), Number(day), clock);
    return date && inZone(date);
  }
  if (day !== '*' || month !== '*') return null;
  if (weekday === '1-5') return t('i18nWobba.weekdays', { time });
  const name = isNumber(weekday, 7) && DAYS[Number(weekday) % 7];
  return name ? t('i18nWobba.weekly', { day: t(`i18nWobba.${name}`), time }) : null;
}

const isNumber = (field: string, max: number) => /^\d+$/.test(field) && Number(field) <= max;

/**
 * The interval of a field with steps, such as every 5 minutes; 0 when the steps are uneven, as those of 45 minutes are
 * at each full hour.
 */
function stepOf(field: string, cycle: number): number {
  const step = field === '*' ? 1 : Number(/^\*\/(\d+)$/.exec(field)?.[1]);
  return cycle % step === 0 ? step : 0;
}

function nearDay(month: number, day: number, clock: string, now: Date) {
  const near = (['today', 'tomorrow', 'dayAfterTomorrow'] as const).find((_, days) => {
    const date = new Date(now.getFullYear(), now.getMonth(), now.getDate() + days);
    return date.getMonth() + 1 === month && date.getDate() === day;
  });
  // Once today's time has passed, it runs in a year.
  return near === 'today' && clock <= clockTime(now) ? undefined : near;
}

/** Null for a day that no year has. */
function yearlyDate(month: number, day: number, clock: string): string | null {
  const isoDay = `${LEAP_YEAR}-${pad2(month)}-${pad2(day)}`;
  const at = Date.parse(`${isoDay}T${clock}Z`);
  return isRealDay(isoDay) ? formatMoment(at, { now: at, timeZone: 'UTC' }) : null;
}

/** Some engines read February 31 as March 3, others not at all. */
function isRealDay(isoDay: string): boolean {
  const at = Date.parse(isoDay);
  return !Number.isNaN(at) && new Date(at).toISOString().startsWith(isoDay);
}

/** The one time at which something runs. A text that is no time stays as it is. */
export function onceLabel(time: string, timeZone?: string): string {
  const iso = time.trim().replace(DAY_THEN_TIME, '$1T');
  // Some engines find a date in any text with a number.
  const [, day] = DAY_THEN_TIME.exec(iso) ?? [];
  if (!day || !isRealDay(day) || Number.isNaN(Date.parse(iso))) return time;
  if (hasOffset(iso)) return momentLabel(iso, timeZone);
  // A time without an offset counts in the schedule's zone, not in this device's.
  return withForeignZone(formatMoment(`${iso}Z`, { timeZone: 'UTC' }), timeZone);
}

/** The time in the given zone. The zone is free text: if the platform doesn't know it, the device's own is used. */
export function momentLabel(at: number | string, timeZone?: string): string {
  const known = timeZone && isTimeZone(timeZone) ? timeZone : undefined;
  return withForeignZone(formatMoment(at, { timeZone: known }), known);
}
