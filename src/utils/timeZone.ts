/** Helpers for times in other zones than the device's own, which must name their zone. */

const HALF_YEAR_MS = 182 * 24 * 60 * 60 * 1000;

export const deviceTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

/** The offset that an ISO time states, such as "Z" or "+02:00". Empty if it states none. */
export const offsetOf = (time: string): string => /(Z|[+-]\d\d:?\d\d)$/i.exec(time)?.[0] ?? '';

/** Whether an ISO time states its offset. */
export const hasOffset = (time: string): boolean => offsetOf(time) !== '';

/**
 * An ISO time in the local time of the zone, without an offset, so that it can be edited there. In a zone that the platform
 * doesn't know, it stays in the local time of its offset.
 */
export function timeOnClocks(time: string, zone: string | undefined): string {
  const offset = offsetOf(time);
  if (!offset) return time;
  return zone && isTimeZone(zone) ? localTime(time, zone) : time.slice(0, -offset.length);
}

/** The local time as "2026-03-01T09:00:00": in the zone, or on this device if the platform doesn't know the zone. */
export function localTime(at: number | string, zone: string | undefined): string {
  // Swedish formats a time like ISO 8601, except for the letter in the middle.
  const timeZone = zone && isTimeZone(zone) ? zone : undefined;
  return new Date(at).toLocaleString('sv', { timeZone }).replace(' ', 'T');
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
function withZone(time: string, zone: string): string {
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
