import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { formatDay, formatMoment, formatTimeOrDay, formatTimeOrMoment } from './formatMoment';
import { setCurrentLanguage, textsReady } from './index';

const at = (text: string) => new Date(text).getTime();
const NOW = at('2026-12-28T08:00');

afterEach(() => {
  setCurrentLanguage('en');
  vi.unstubAllEnvs();
});

test.each([
  ['en', 'Mar 7, 09:05', 'Dec 27, 2025, 20:56'],
  ['de', '7. März, 09:05', '27. Dez. 2025, 20:56'],
  ['fr', '7 mars, 09:05', '27 déc. 2025, 20:56'],
  ['ja', '3月7日 09:05', '2025年12月27日 20:56'],
  ['ru', '7 мар., 09:05', '27 дек. 2025 г., 20:56'],
] as const)('in %s, a moment is %s', async (language, thisYear, lastYear) => {
  formatMoment(NOW);
  setCurrentLanguage(language);
  await textsReady();
  expect(formatMoment(at('2026-03-07T09:05'), { now: NOW })).toBe(thisYear);
  expect(formatMoment(at('2025-12-27T20:56'), { now: NOW })).toBe(lastYear);
});

test('the first of a month is an ordinal in French', async () => {
  setCurrentLanguage('fr');
  await textsReady();
  expect(formatDay(at('2026-05-01T12:00'), { now: NOW })).toBe('1er mai');
  expect(formatDay(at('2026-05-21T12:00'), { now: NOW })).toBe('21 mai');
});

test.each([
  ['2026-12-28T00:00', '00:00', '00:00'],
  ['2026-12-27T23:59', 'Dec 27', 'Dec 27, 23:59'],
  ['2026-11-28T08:00', 'Nov 28', 'Nov 28, 08:00'],
  ['2026-01-01T00:00', 'Jan 1', 'Jan 1, 00:00'],
  ['2025-12-28T08:00', 'Dec 28, 2025', 'Dec 28, 2025, 08:00'],
  ['soon', '', ''],
])('in a list, %s is %j or %j', (time, timeOrDay, timeOrMoment) => {
  expect([formatTimeOrDay(at(time), NOW), formatTimeOrMoment(at(time), NOW)]).toEqual([
    timeOrDay,
    timeOrMoment,
  ]);
});

test('the day and the year are those of the zone that is asked for', () => {
  const newYear = Date.UTC(2026, 11, 31, 20);
  const inTokyo = { now: newYear, timeZone: 'Asia/Tokyo' };
  expect(formatMoment(newYear, inTokyo)).toBe('Jan 1, 05:00');
  expect(formatDay(Date.UTC(2026, 11, 31, 10), inTokyo)).toBe('Dec 31, 2026');
  expect(() => formatDay(newYear, { timeZone: 'Garden/Shed' })).toThrow(RangeError);
});

test("times follow the device's zone on a journey", () => {
  const noon = Date.UTC(2026, 6, 1, 12);
  for (const [zone, time] of [
    ['Europe/Berlin', 'Jul 1, 14:00'],
    ['Africa/Lagos', 'Jul 1, 13:00'],
    ['Asia/Kolkata', 'Jul 1, 17:30'],
  ]) {
    vi.stubEnv('TZ', zone);
    expect(formatMoment(noon, { now: noon })).toBe(time);
    // The last moment that a date can hold is past that in these zones.
    expect(formatMoment(8.64e15)).toBe('');
  }
});

test("no time is written by the device's language", () => {
  const folder = join(__dirname, '..');
  const byDevice =
    /toLocale(?:Date|Time)String|Date\(.*\)\.toLocaleString|DateTimeFormat\((?:undefined|\[\])/;
  const modules = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    // `timeZone` reads what it writes.
    .filter((file) => /\.tsx?$/.test(file) && !/\.test\.|^components\/dev\/|^utils\/timeZone/.test(file));
  expect(modules.filter((file) => byDevice.test(readFileSync(join(folder, file), 'utf8')))).toEqual([]);
  expect(modules).toContain('text/formatMoment.ts');
});
