/** The schedule of a cron expression in words. */
import { t } from '@/text';
import { withForeignZone } from '@/utils/timeZone';

const DAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;
const DAY_MS = 24 * 60 * 60 * 1000;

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

  const time = withForeignZone(`${Number(hour)}:${minute.padStart(2, '0')}`, timeZone, now.getTime());
  if (daily) return t('i18nWobba.daily', { time });
  if (weekday === '*' && isNumber(day, 31)) {
    if (month === '*') return t('i18nWobba.monthly', { day: Number(day), time });
    return isNumber(month, 12) ? dateLabel(Number(month), Number(day), time, now) : null;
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
function dateLabel(month: number, day: number, time: string, now: Date): string {
  const year = now.getFullYear();
  const today = new Date(year, now.getMonth(), now.getDate()).getTime();
  const thisYear = new Date(year, month - 1, day).getTime();
  const date = thisYear < today ? new Date(year + 1, month - 1, day).getTime() : thisYear;
  switch (Math.round((date - today) / DAY_MS)) {
    case 0:
      return `${t('i18nWobba.today')} ${time}`;
    case 1:
      return `${t('i18nWobba.tomorrow')} ${time}`;
    case 2:
      return `${t('i18nWobba.dayAfterTomorrow')} ${time}`;
    default:
      return t('i18nWobba.dateTime', { month, day, time });
  }
}
