/** Helpers for times in other zones than the device's own, which must name their zone. */

const HALF_YEAR_MS = 182 * 24 * 60 * 60 * 1000;

export const deviceTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

/** Whether an ISO time states its offset. */
export const hasOffset = (time: string): boolean => /(Z|[+-]\d\d:?\d\d)$/i.test(time);

/** An ISO time in the local time of the zone, without an offset, so that it can be edited there. */
export function timeOnClocks(time: string, zone: string | undefined): string {
  if (!hasOffset(time) || !zone || !isTimeZone(zone)) return time;
  // Swedish formats a time like ISO 8601, except for the letter in the middle.
  return new Date(time).toLocaleString('sv', { timeZone: zone }).replace(' ', 'T');
}

export function isTimeZone(name: string): boolean {
  try {
    return clockIn(name, 0) !== '';
  } catch {
    return false;
  }
}

/** Appends the zone to a time, unless this device's clock shows the same time all year. */
export function withForeignZone(time: string, zone: string | undefined, now = Date.now()): string {
  return !zone || isLikeDevice(zone, now) ? time : withZone(time, zone);
}

/** "9:00 (New York)". */
export function withZone(time: string, zone: string): string {
  // The sign of "Etc/GMT+5" is the reverse of what people expect, so such a name stays whole.
  const place = zone.startsWith('Etc/GMT') ? zone : zone.slice(zone.lastIndexOf('/') + 1);
  return `${time} (${place.replaceAll('_', ' ')})`;
}

function isLikeDevice(zone: string, now: number): boolean {
  const own = deviceTimeZone();
  if (zone === own) return true;
  // Zones may differ only in summer time.
  const isSame = (atMs: number) => clockIn(zone, atMs) === clockIn(own, atMs);
  return isTimeZone(zone) && isSame(now) && isSame(now + HALF_YEAR_MS);
}

const clockIn = (timeZone: string, atMs: number): string =>
  new Date(atMs).toLocaleString('en', { timeZone, day: 'numeric', hour: 'numeric', minute: 'numeric' });
