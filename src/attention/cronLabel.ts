/** The schedule of a cron expression in words. */
import { t } from '@/text';

const DAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;
const DAY_MS = 24 * 60 * 60 * 1000;

export function cronLabel(expression: string, now: Date = new Date()): string {
  const fields = expression.trim().split(/\s+/);
  const [minute = '', hour = '', day = '', month = '', weekday = ''] = fields;
  if (fields.length !== 5) return t('i18nWobba.scheduledExecution');

  const daily = day === '*' && month === '*' && weekday === '*';
  const everyMinutes = hour === '*' && stepOf(minute);
  if (daily && everyMinutes) return t('i18nWobba.everyMinutes', { count: everyMinutes });
  const everyHours = minute === '0' && stepOf(hour);
  if (daily && everyHours) return t('i18nWobba.everyHours', { count: everyHours });
  if (!isNumber(minute) || !isNumber(hour)) return t('i18nWobba.scheduledExecution');

  const time = `${Number(hour)}:${minute.padStart(2, '0')}`;
  if (isNumber(month)) {
    return isNumber(day) && weekday === '*'
      ? dateLabel(Number(month), Number(day), time, now)
      : t('i18nWobba.yearly', { month: Number(month), time });
  }
  if (daily) return t('i18nWobba.daily', { time });
  if (month === '*' && day === '*') {
    if (weekday === '1-5') return t('i18nWobba.weekdays', { time });
    const name = /^[0-7]$/.test(weekday) && DAYS[Number(weekday) % 7];
    if (name) return t('i18nWobba.weekly', { day: t(`i18nWobba.${name}`), time });
  }
  if (month === '*' && isNumber(day) && weekday === '*') {
    return t('i18nWobba.monthly', { day: Number(day), time });
  }
  return t('i18nWobba.scheduledAt', { time });
}

const isNumber = (field: string) => /^\d+$/.test(field);

const stepOf = (field: string) => Number(/^\*\/(\d+)$/.exec(field)?.[1] ?? 0);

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
