/** Computes when a task with a cron expression runs next. */
import { clockAt, ownTimeZone, timeOfClock } from './zoneClock';

const MINUTE_MS = 60_000;
const DAYS_AHEAD = 366 * 5;

/** The lowest and the highest value of minute, hour, day of the month, month and weekday. */
const RANGES = [
  [0, 59],
  [0, 23],
  [1, 31],
  [1, 12],
  [0, 6],
] as const;

/** Null for an invalid expression, or one whose day never comes. */
export function nextCronTime(
  expression: string,
  after: number,
  timeZone: string = ownTimeZone(),
): number | null {
  const fields = expression.trim().split(/\s+/);
  const [minutes, hours, days, months, weekdays] = RANGES.map(([lowest, highest], index) =>
    valuesOf(fields[index] ?? '', lowest, highest),
  );
  if (fields.length !== RANGES.length || !minutes || !hours || !days || !months || !weekdays) return null;

  const earliest = Math.floor(after / MINUTE_MS) * MINUTE_MS + MINUTE_MS;
  const day = new Date(clockAt(earliest, timeZone));
  for (let ahead = 0; ahead < DAYS_AHEAD; ahead += 1) {
    const ofMonth = days.has(day.getUTCDate());
    const ofWeek = weekdays.has(day.getUTCDay());
    // When both day fields are set, a day that matches one of them is enough.
    const isEither = fields[2] !== '*' && fields[4] !== '*' ? ofMonth || ofWeek : ofMonth && ofWeek;
    if (months.has(day.getUTCMonth() + 1) && isEither) {
      for (const hour of hours) {
        for (const minute of minutes) {
          const time = timeOfClock(new Date(day).setUTCHours(hour, minute, 0, 0), timeZone);
          if (time >= earliest) return time;
        }
      }
    }
    day.setUTCDate(day.getUTCDate() + 1);
  }
  return null;
}

/** The matching values, in ascending order. */
function valuesOf(field: string, lowest: number, highest: number): ReadonlySet<number> | null {
  const values = new Set<number>();
  for (const part of field.split(',')) {
    const match = /^(?:\*|(\d+)(?:-(\d+))?)(?:\/(\d+))?$/.exec(part);
    if (!match) return null;
    const [, from, to, step] = match;
    const start = from === undefined ? lowest : Number(from);
    const end = to !== undefined ? Number(to) : from === undefined || step ? highest : start;
    if (start < lowest || end > highest || step === '0') return null;
    for (let value = start; value <= end; value += Number(step ?? 1)) values.add(value);
  }
  return new Set([...values].sort((a, b) => a - b));
}
