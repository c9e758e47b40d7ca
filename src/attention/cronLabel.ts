/** When a schedule runs, in words. */
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';
import { pad2 } from '@/utils/clockTime';
import { hasOffset, isTimeZone, withForeignZone } from '@/utils/timeZone';

const DAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;
const DAY_MS = 24 * 60 * 60 * 1000;
/** As in ISO's form, but often with a blank between them. */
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
    return isNumber(month, 12) ? inZone(dateLabel(Number(month), Number(day), clock, now)) : null;
  }
  if (day !== '*' || month !== '*') return null;
  if (weekday === '1-5') return t('i18nWobba.weekdays', { time });
  const name = isNumber(weekday, 7) && DAYS[Number(weekday) % 7];
  return name ? t('i18nWobba.weekly', { day: t(`i18nWobba.${name}`), time }) : null;
}

const isNumber = (field: string, max: number) => /^\d+$/.test(field) && Number(field) <= max;

/** Every so many of a unit; 0 when the steps are uneven, as those of 45 minutes are at each full hour. */
function stepOf(field: string, cycle: number): number {
  const step = field === '*' ? 1 : Number(/^\*\/(\d+)$/.exec(field)?.[1]);
  return cycle % step === 0 ? step : 0;
}

/** A date that has passed this year means next year's. */
function dateLabel(month: number, day: number, clock: string, now: Date): string {
  const [year, today] = [now.getFullYear(), Date.UTC(now.getFullYear(), now.getMonth(), now.getDate())];
  // As if in Greenwich, where no day has 23 or 25 hours.
  const thisYear = Date.UTC(year, month - 1, day);
  const date = thisYear < today ? Date.UTC(year + 1, month - 1, day) : thisYear;
  switch ((date - today) / DAY_MS) {
    case 0:
      return `${t('i18nWobba.today')} ${clock}`;
    case 1:
      return `${t('i18nWobba.tomorrow')} ${clock}`;
    case 2:
      return `${t('i18nWobba.dayAfterTomorrow')} ${clock}`;
    default: {
      const at = `${new Date(date).toISOString().slice(0, 10)}T${clock}Z`;
      return formatMoment(at, { now: date, timeZone: 'UTC' });
    }
  }
}

/** The one time at which something runs. What is no time stays as it was written. */
export function onceLabel(time: string, timeZone?: string): string {
  const iso = time.trim().replace(DAY_THEN_TIME, '$1T');
  // Some engines find a date in any text with a number.
  if (!DAY_THEN_TIME.test(iso) || Number.isNaN(Date.parse(iso))) return time;
  if (hasOffset(iso)) return momentLabel(iso, timeZone);
  // It counts on the clocks of that zone, whatever the zone of this device.
  return withForeignZone(formatMoment(`${iso}Z`, { timeZone: 'UTC' }), timeZone);
}

/** On the clocks of the zone, which is free text: one that the platform doesn't know gives way to the device's own. */
export function momentLabel(at: number | string, timeZone?: string): string {
  const known = timeZone && isTimeZone(timeZone) ? timeZone : undefined;
  return withForeignZone(formatMoment(at, { timeZone: known }), known);
}
