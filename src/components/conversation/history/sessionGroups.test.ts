/*
 * Checks the day headers and the grouping of the history in a fixed time zone whose clocks change.
 * Dates are written without an offset, so they are parsed as local time and depend on that zone.
 * The current time is passed in, which makes the results independent of the day of the run.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { formatDateHeader, groupSessionsByDate } from './sessionGroups';

const zone = process.env.TZ;
beforeAll(() => {
  process.env.TZ = 'America/New_York';
});
afterAll(() => {
  // Assigning undefined to an environment variable would store the text "undefined", so an unset
  // zone has to be deleted.
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
});

// On 8 March 2026 the day has 23 hours there, and on 1 November 25.
test.each([
  ['2026-03-09T08:00', '2026-03-09T00:10', 'Today'],
  ['2026-03-09T08:00', '2026-03-08T23:50', 'Yesterday'],
  ['2026-03-09T08:00', '2026-03-07T12:00', '2 days ago'],
  ['2026-07-01T08:00', '2026-03-07T12:00', '116 days ago'],
  ['2026-11-02T08:00', '2026-11-01T00:10', 'Yesterday'],
  ['2026-11-02T08:00', '2026-10-31T12:00', '2 days ago'],
])('on %s, %s was %s', (now, date, header) => {
  // From midnight on 8 March to midnight on 9 March is 23 hours, or 0.96 days, which must round to
  // 1.
  expect(formatDateHeader(new Date(date), new Date(now))).toBe(header);
});

test('conversations are grouped by the day on which the user last wrote in them', () => {
  const at = (time: string) => new Date(time).getTime();
  const session = (id: string, updated: string, written?: string) => ({
    id,
    updatedAt: at(updated),
    lastUserMessageAt: written ? at(written) : undefined,
  });
  const rows = groupSessionsByDate(
    [
      session('answered late', '2026-05-05T10:00', '2026-05-03T10:00'),
      session('never written in', '2026-05-04T09:00'),
      session('new', '2026-05-05T08:00', '2026-05-05T08:00'),
      session('older that day', '2026-05-05T11:00', '2026-05-03T09:00'),
    ],
    new Date('2026-05-05T12:00'),
  );
  // "older that day" has the latest update but comes last, because it was written in on 3 May at
  // 09:00. "never written in" is placed by its update on 4 May.
  expect(rows.map((row) => (row.type === 'session' ? row.session.id : `# ${row.date}`))).toEqual([
    '# Today',
    'new',
    '# Yesterday',
    'never written in',
    '# 2 days ago',
    'answered late',
    'older that day',
  ]);
});
