/*
 * Checks the rules behind scheduled tasks without drawing a component: reading cron expressions
 * and dates into pickers, turning touched form fields into an update, and working out the texts,
 * colours and sessions of a task. The tests about editing send a stored task and the touched
 * fields through scheduledTaskEditOf and scheduledTaskChangesOf, then compare the resulting update
 * or the mistakes found in it. Where a result depends on the present moment, the test passes that
 * moment in, so the expected values don't age.
 */
import { expect, test } from 'vitest';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { storeSessions } from '@/sync/personas/personas.fixture';
import { buildEditedSchedule } from './buildEditedSchedule';
import { buildAt, parseAtString, parseCronExpr, readDate, withCronTime } from './pickerValues';
import { formatTaskTime, getLastRunSessionId, runningSessionId } from './scheduledTaskDetailTexts';
import {
  isDueAgain,
  type ScheduledTaskEdit,
  scheduledTaskChangesOf,
  scheduledTaskEditOf,
  scheduledTaskMistakes,
} from './scheduledTaskEdit';
import { scheduledTaskCounts, visibleScheduledTasks } from './scheduledTaskList';
import { formatSchedule, formatSecondaryLine, getScheduledTaskStatus } from './scheduledTaskTexts';

/**
 * The state is taken out and merged last, so a test can give a single field of it and still get
 * the empty list of outcomes. Spreading it with the other fields would replace the whole state.
 */
const task = ({
  state,
  ...more
}: Partial<Omit<ScheduledTask, 'state'>> & { state?: object } = {}): ScheduledTask => ({
  id: 'a',
  name: 'Report',
  enabled: true,
  schedule: { kind: 'cron', expr: '0 9 * * *' },
  ...more,
  state: { outcomes: [], ...state },
});

/**
 * Takes the same two steps as a save, so a bad value that is stored but untouched never reaches
 * the check. The names come in the order in which scheduledTaskMistakes lists its fields.
 */
const mistakesOf = (stored: ScheduledTask, touched: Partial<ScheduledTaskEdit>) =>
  Object.entries(scheduledTaskMistakes(scheduledTaskChangesOf(stored, touched)))
    .filter(([, isMistaken]) => isMistaken)
    .map(([field]) => field);

// Only the listed fields are compared, so a row without a minute leaves the minute unchecked. A
// list or range of days is reduced to its first day: 1-5 gives 1, and 1,15 gives 1. Cron accepts
// both 0 and 7 for Sunday, and the pickers use 0. Where no single hour can be read, as in the last
// three rows, the hour falls back to 9.
test.each([
  ['5 9 * * *', { mode: 'daily', hour: 9, minute: 5 }],
  ['30 7 * * 3', { mode: 'weekly', hour: 7, minute: 30, dow: 3 }],
  ['0 9 * * 1-5', { mode: 'weekly', dow: 1 }],
  ['30 8 1,15 * *', { mode: 'monthly', hour: 8, dom: 1 }],
  ['0 7 * * MON', { mode: 'custom', hour: 7 }],
  // This runs on each Monday and on each first day of a month.
  ['0 7 1 * 1', { mode: 'custom', hour: 7 }],
  ['0 8 * * 7', { mode: 'weekly', dow: 0 }],
  // Picking a time would reduce these to a single run.
  ['0 9-17 * * 1-5', { mode: 'custom' }],
  ['0 9,18 * * *', { mode: 'custom' }],
  ['0,30 9 * * *', { mode: 'custom' }],
  ['*/15 * * * *', { mode: 'custom', hour: 9, minute: 0 }],
  ['0 7 1 1 *', { mode: 'custom', hour: 9 }],
  ['0 7 * *', { mode: 'custom', hour: 9 }],
])('the pickers read %j', (expr, pickers) => {
  expect(parseCronExpr(expr)).toMatchObject(pickers);
});

test.each([
  ['0 9 * * 1-5', '30 10 * * 1-5'],
  ['30 8 1,15 * *', '30 10 1,15 * *'],
  ['', '30 10 * * *'],
])('changing the time keeps the days of %j', (expr, changed) => {
  // The pickers say daily, yet 1-5 and 1,15 stay, because an existing expression keeps its own
  // days. The mode decides only in the row with the empty expression.
  expect(withCronTime(expr, { mode: 'daily', hour: 10, minute: 30, dow: 1, dom: 1 })).toBe(changed);
});

test('a date is read with its time, and any other text as an empty date at nine', () => {
  expect(parseAtString('2026-03-01T17:05:00')).toEqual({ date: '2026-03-01', hour: 17, minute: 5 });
  expect(parseAtString('tomorrow')).toEqual({ date: '', hour: 9, minute: 0 });
});

test('a schedule is sent only if it has changed, and an interval keeps its anchor', () => {
  const stored = { kind: 'every', every_seconds: 5400, anchor: '09:00' } as const;
  const edits = scheduledTaskEditOf(task({ schedule: stored })).schedule;
  // 5400 seconds are 90 minutes but not a whole number of hours, so the form uses minutes.
  expect(edits).toMatchObject({ editEveryValue: '90', editEveryUnit: 'min' });
  // Undefined means unchanged, which lets scheduledTaskChangesOf leave the schedule out of the
  // update.
  expect(buildEditedSchedule(stored, edits)).toBeUndefined();
  const changed = { ...edits, editEveryValue: '2', editEveryUnit: 'hr' } as const;
  expect(buildEditedSchedule(stored, changed)).toEqual({ ...stored, every_seconds: 7200 });
});

// Each of these texts has to become an interval of NaN, since that is what scheduledTaskMistakes
// looks for. If buildEditedSchedule returned undefined for them instead, the mistake would go
// unnoticed and the edit would be dropped silently.
test.each(['', 'x', '0', '-3', '1.5', '1,5'])('%j is not an interval', (editEveryValue) => {
  const stored = task({ schedule: { kind: 'every', every_seconds: 21_600 } });
  const { schedule } = scheduledTaskEditOf(stored);
  expect(mistakesOf(stored, { schedule: { ...schedule, editEveryValue } })).toEqual(['interval']);
});

test('only a real date and a real zone are saved, and a stored one that is neither stops no other change', () => {
  const once = task({ schedule: { kind: 'at', at: '2027-03-01T09:00:00' }, timezone: 'Berlin' });
  const { schedule } = scheduledTaskEditOf(once);
  const dated = (date: string) => ({ ...schedule, editAt: buildAt({ date, hour: 11, minute: 0 }) });
  // A Date would roll February 31 over into March, so the day has to be compared with the
  // calendar. Neither Paris nor the stored Berlin is the name of a zone, but only the touched one
  // is reported.
  expect(mistakesOf(once, { schedule: dated('2027-02-31'), timezone: 'Paris' })).toEqual([
    'date',
    'timezone',
  ]);
  expect(mistakesOf(once, { schedule: dated('01.04.2027') })).toEqual(['date']);
  // The space after the zone is trimmed by scheduledTaskChangesOf before the check, and buildAt
  // pads the month and the day.
  expect(mistakesOf(once, { schedule: dated('2027-4-5'), timezone: 'Europe/Paris ' })).toEqual([]);
  expect(dated('2027-4-5').editAt).toBe('2027-04-05T11:00:00');
  expect(mistakesOf(once, { name: 'Later' })).toEqual([]);
  // 2028 is a leap year and 2027 is not, so February 29 exists only in the first.
  expect(['2028-02-29', '2027-02-29', ''].map(readDate)).toEqual(['2028-02-29', null, null]);
});

test('a time that names its own offset is edited on the clocks of the zone of its task', () => {
  const once = task({ schedule: { kind: 'at', at: '2027-03-01T09:00:00Z' }, timezone: 'Asia/Tokyo' });
  // Tokyo is nine hours ahead of UTC, so 09:00Z reads as 18:00 there.
  expect(scheduledTaskEditOf(once).schedule.editAt).toBe('2027-03-01T18:00:00');
  // The form holds 18:00 without an offset, but the untouched time is not sent, so the stored one
  // keeps its Z.
  expect(scheduledTaskChangesOf(once, { name: 'Later' })).toEqual({ name: 'Later' });
});

// The stored moment is 10:00Z, which is 12:00 in Berlin on that day. The first row changes only
// the zone: the time is sent all the same, without its Z, and so becomes noon in Tokyo. The last
// row drops the Z too, since the new zone is usable although the stored one is not.
test.each([
  ['Europe/Berlin', 'Asia/Tokyo', '12:00', '12:00:00'],
  ['Europe/Berlin', '', '13:00', '13:00:00'],
  // Without a usable zone, only the offset says which time it is.
  [undefined, '', '13:00', '13:00:00Z'],
  ['Garden/Shed', '', '13:00', '13:00:00Z'],
  ['Garden/Shed', 'Asia/Tokyo', '10:00', '10:00:00'],
])(
  'a moment in the zone %j, moved to %j at %s, is sent as the form shows it',
  (stored, zone, shown, sent) => {
    const once = task({ schedule: { kind: 'at', at: '2027-04-01T10:00:00Z' }, timezone: stored });
    const { schedule } = scheduledTaskEditOf(once);
    const editAt = `2027-04-01T${shown}:00`;
    // A time equal to the one in the form counts as untouched, so that a change of the zone alone
    // is covered as well.
    const touched = editAt === schedule.editAt ? {} : { schedule: { ...schedule, editAt } };
    expect(scheduledTaskChangesOf(once, { ...touched, ...(zone && { timezone: zone }) })).toEqual({
      ...(zone && { timezone: zone }),
      schedule: { kind: 'at', at: `2027-04-01T${sent}` },
    });
  },
);

test('a reminder that is over is due again once its new time lies ahead on the clocks of its zone', () => {
  // This is 19:00 in Tokyo. The times below lie around 19:00 if they have no offset, and around
  // 10:00 if they end in Z. A time equal to now is not ahead.
  const now = Date.parse('2027-04-01T10:00:00Z');
  const done = task({ status: 'completed', timezone: 'Asia/Tokyo' });
  // The changes name no zone, so isDueAgain takes the one of the task.
  const isDue = (at: string, of = done) => isDueAgain(of, { schedule: { kind: 'at', at } }, now);
  expect([isDue('2027-04-01T18:59:00'), isDue('2027-04-01T19:01:00')]).toEqual([false, true]);
  expect([isDue('2027-04-01T10:00:00Z'), isDue('2027-04-01T10:01:00Z')]).toEqual([false, true]);
  // The time lies ahead, but a paused task is not over and so has nothing to reopen.
  expect(isDue('2028-01-01T09:00:00', task({ status: 'paused' }))).toBe(false);
  expect(isDueAgain(done, { name: 'Later' }, now)).toBe(false);
});

test('a save sends what the user has touched, whatever has changed on the machine meanwhile', () => {
  const now = task({ task_prompt: 'Report', schedule: { kind: 'cron', expr: '0 10 * * *' } });
  expect(scheduledTaskChangesOf(now, { name: 'Daily report' })).toEqual({ name: 'Daily report' });
  // A field that was touched but holds its stored value again is not sent.
  expect(scheduledTaskChangesOf(now, { name: now.name })).toEqual({});
  // The prompt hasn't loaded yet.
  expect(scheduledTaskChangesOf(task(), { name: 'B' })).toEqual({ name: 'B' });
});

test('emptied fields are cleared on the machine, and an interval in odd seconds survives', () => {
  const stored = task({
    workdir: '~/garden',
    reasoning_effort: 'high',
    schedule: { kind: 'every', every_seconds: 90 },
  });
  const { schedule } = scheduledTaskEditOf(stored);
  expect(schedule.editEveryValue).toBe('2');
  // The schedule is passed as the form filled it in, so it equals the stored one and is left out.
  // Sending it would turn 90 seconds into the 120 that the form displays.
  expect(scheduledTaskChangesOf(stored, { project: '  ', effort: 'default', schedule })).toEqual({
    workdir: null,
    reasoning_effort: null,
  });
});

test.each([
  [{ kind: 'cron', expr: ' 5 9 * * * ' }, 'Daily · 09:05 (Marquesas)'],
  [{ kind: 'cron', expr: '0 9 * * 1-5' }, 'Weekdays · 09:00 (Marquesas)'],
  [{ kind: 'cron', expr: '0 9 * * 3' }, 'Weekly · 09:00 (Marquesas)'],
  [{ kind: 'cron', expr: '0 9 1 * *' }, 'Monthly · 09:00 (Marquesas)'],
  [{ kind: 'cron', expr: '0 9,18 * * *' }, 'Cron: 0 9,18 * * * (Marquesas)'],
  [{ kind: 'cron', expr: '0 9 */2 * *' }, 'Cron: 0 9 */2 * * (Marquesas)'],
  [{ kind: 'cron', expr: '*/15 * * * *' }, 'Every 15 minutes'],
  [{ kind: 'every', every_seconds: 59 }, 'Every 59 s'],
  [{ kind: 'every', every_seconds: 90 }, 'Every 2 min'],
  [{ kind: 'at', at: 'soon' }, 'Once: soon'],
] as const)('%j reads as %j', (schedule, text) => {
  expect(formatSchedule(schedule, 'Pacific/Marquesas')).toBe(text);
});

// Intl throws a RangeError for a zone it doesn't know, which would break the page while it is
// drawn. March 1 is far enough from the new year for the date to be in 2020 in every zone.
test('an unknown zone costs no page', () => {
  expect(formatTaskTime(Date.UTC(2020, 2, 1), 'Garden/Shed')).toContain('2020');
});

/**
 * A fixed clock for formatSecondaryLine, from which the rows below count their times.
 */
const NOW = 1_800_000_000_000;
const MINUTE_MS = 60_000;

// The order of the checks matters: a running task shows as running even with a next run due, and a
// disabled one is tested for being over before it is called paused. 90 minutes are 1.5 hours and
// round to 2. The last row has neither a next nor a last run, so its line is empty.
test.each([
  [{ state: { running_since: 1, next_run_at: NOW } }, '#007AFF', 'Running'],
  [{ state: { next_run_at: NOW - 1 } }, '#34C759', 'Overdue'],
  [{ state: { next_run_at: NOW + 90 * MINUTE_MS } }, '#34C759', 'Next: 2 h'],
  [
    { state: { last_run_at: NOW - 5 * MINUTE_MS, last_status: 'failed', consecutive_errors: 1 } },
    '#FF9500',
    'FAILED 5 min ago',
  ],
  [{ enabled: false }, '#8E8E93', 'Paused'],
  [{ enabled: false, status: 'completed' }, '#34C759', 'Done'],
  [{ delete_after_run: true }, '#AF52DE', ''],
])('%j shows as %s, %j', (fields, color, line) => {
  expect([getScheduledTaskStatus(task(fields)), formatSecondaryLine(task(fields), NOW)]).toEqual([
    color,
    line,
  ]);
});

test('the last run is found by its outcome, or else by its message', () => {
  const id = '0B5C7E3A-1111-4222-8333-944445555666';
  const last_result_summary = `Done in ${id}.`;
  expect(getLastRunSessionId({ outcomes: [], last_result_summary })).toBe(id);
  // An outcome takes precedence over the id in the message, and one with a probe_result is passed
  // over, even at the end of the list.
  expect(
    getLastRunSessionId({
      outcomes: [{ session_id: 's' }, { session_id: 'p', probe_result: 1 }],
      last_result_summary,
    }),
  ).toBe('s');
});

test('the run under way is the newest conversation of its task that no outcome names', () => {
  // The defaults match the id that task() gives and the machine asked for below, so a conversation
  // belongs to the task unless a test says otherwise.
  const run = (id: string, createdAt: number, scheduledTaskId = 'a', machineId = 'm') => ({
    id,
    createdAt,
    metadata: { path: '/work', host: 'desk', scheduledTaskId, machineId },
  });
  const others = [run('of another task', 5, 'b'), run('on another machine', 5, 'a', 'n')];
  const sessions = storeSessions(run('now', 3), run('lost', 1), run('ended', 4), ...others);
  const outcomes = [{ session_id: 'ended' }];
  // The conversations of the other task and the other machine are newer but don't belong here, and
  // the newest that does is named by an outcome. Of the remaining two, the one created at 3 is
  // newer than the one created at 1.
  expect(runningSessionId(task({ state: { outcomes, running_since: 3 } }), 'm', sessions)).toBe('now');
  // Without running_since nothing is under way, although two conversations still have no outcome.
  expect(runningSessionId(task({ state: { outcomes } }), 'm', sessions)).toBeNull();
});

test('filters count by status, and a search also looks into prompts', () => {
  const tasks = [
    task({ id: 'paused', enabled: false }),
    task({ id: 'expired', status: 'expired' }),
    task({ id: 'odd', status: 'archived', task_prompt: 'Count the BEANS' }),
  ];
  // Done is what remains: 3 tasks less 0 active and 1 paused. This includes the archived one,
  // which the done filter below doesn't list.
  expect(scheduledTaskCounts(tasks)).toEqual({ all: 3, active: 0, paused: 1, done: 2 });
  const ids = (...args: ['all' | 'done', string]) =>
    visibleScheduledTasks(tasks, ...args).map(({ id }) => id);
  expect(ids('done', '')).toEqual(['expired']);
  expect(ids('all', ' beans ')).toEqual(['odd']);
});
