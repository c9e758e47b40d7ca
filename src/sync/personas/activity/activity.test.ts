/*
 * Checks the functions that turn a persona's messages, threads, scheduled tasks and settings into
 * the labels and rows to show. Where a label depends on the day, the test passes in the present
 * moment and fixes the time zone, since the result would otherwise vary with the computer. The
 * thread functions build on each other: reports are read from messages, merged with the threads
 * into activity items, and these are split into live ones and a timeline.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { agentText, toolCall, userText } from '../../transcript/items/displayMessages.fixture';
import { thread, XENA } from '../personas.fixture';
import type { WobbaThread } from '../wobbaRecords';
import { dayLabel, elapsedLabel, groupByDay } from './dayLabels';
import { highlightSegments, plainLine, resultText, searchTerms } from './plainTexts';
import { reportsFromMessages, splitLiveThreads, stepsFromMessages, threadActivity } from './threadActivity';
import { scheduleLabel, scheduleStatus, wobbaScheduledTasks } from './wobbaSchedule';
import { compactWorkdirLabel, effortForModel, wobbaEffortLevels } from './wobbaSettingsView';

const HOUR_MS = 3_600_000;

describe('days', () => {
  // Dates without a zone are read as local time, so the table below holds only where the clocks
  // change on the days it names.
  beforeEach(() => vi.stubEnv('TZ', 'Europe/Berlin'));
  afterEach(() => vi.unstubAllEnvs());

  // Calendar days count, not spans of 24 hours. 40 minutes across midnight are already
  // "Yesterday", and from 00:10 on the 27th of October to 23:50 on the 28th it is 48 h 40 min, yet
  // still "Tomorrow".
  test.each([
    ['2030-01-02T23:50', '2030-01-03T00:30', 'Yesterday'],
    ['2030-01-04T00:30', '2030-01-03T00:30', 'Tomorrow'],
    // The clocks changed on the 31st of March and on the 27th of October.
    ['2030-03-30T00:10', '2030-03-31T23:50', 'Yesterday'],
    ['2030-03-31T00:10', '2030-04-01T23:50', 'Yesterday'],
    ['2030-10-28T23:50', '2030-10-27T00:10', 'Tomorrow'],
    ['2030-10-27T00:10', '2030-10-28T00:10', 'Yesterday'],
    ['2030-03-05T10:00', '2030-04-01T10:00', 'Mar 5'],
    ['2029-12-31T10:00', '2030-01-02T10:00', 'Dec 31, 2029'],
  ])('%s is, on %s, %s', (at, now, label) => expect(dayLabel(Date.parse(at), Date.parse(now))).toBe(label));

  test('items are grouped by day, the newest day first, and keep their order within it', () => {
    const now = Date.parse('2030-01-03T12:00');
    // Seen from noon, 2 and 1 hours ago are today, 30 and 20 hours ago yesterday. Within a day the
    // items are not in order of time, which shows that they are not sorted there.
    const items = [2, 30, 1, 20].map((hours) => ({ atMs: now - hours * HOUR_MS }));
    expect(groupByDay(items, now)).toEqual([
      { label: 'Today', items: [items[0], items[2]] },
      { label: 'Yesterday', items: [items[1], items[3]] },
    ]);
  });

  // A start that seems to lie in the future, as with clocks that differ, counts as just now. From
  // two days on the hours are dropped: 49 h are "2 days".
  test.each([
    [-5, 'just started'],
    [59, 'just started'],
    [61 * 60, 'for 1 h 1 min'],
    [49 * 3600, 'for 2 days'],
  ])('what began %i s ago: %s', (seconds, label) => expect(elapsedLabel(0, seconds * 1000)).toBe(label));
});

describe('plain texts', () => {
  // A line without words, such as the rule of a table, is passed over for the next. The limit is
  // 80 characters, and the ellipsis comes on top.
  test.each([
    ['## Plan\n- a', 'Plan'],
    ['|---|:--|\nword', 'word'],
    ['\n  1. **Read** [the `docs`](https://x) first', 'Read the docs first'],
    ['x'.repeat(81), `${'x'.repeat(80)}…`],
    [null, ''],
  ])('the first line of %j', (text, line) => expect(plainLine(text)).toBe(line));

  // Parts without text are left out rather than joined as blank lines, and an empty `stdout` gives
  // way to `content`.
  test.each([
    [[{ text: 'a' }, 7, '', 'b'], 'a\nb'],
    [{ stdout: '', content: 'word' }, 'word'],
    [7, ''],
  ])('the text of the result %j', (result, text) => expect(resultText(result)).toBe(text));

  test('the longest matching term is marked, and a letter that grows in lower case does not shift what follows', () => {
    const hits = (text: string, query: string) =>
      highlightSegments(text, searchTerms(query)).map((segment) =>
        segment.hit ? `<${segment.text}>` : segment.text,
      );
    expect(hits('Hello World', 'wor WORLD  world')).toEqual(['Hello ', '<World>']);
    // In lower case each "İ" takes two code units, so "bed" starts at 5 there but at 3 in the
    // text. An index found in the lower-case copy would mark the wrong place.
    expect(hits('İİ bed', 'bed')).toEqual(['İİ ', '<bed>']);
    // An empty text has no segments at all, and a query of blanks has no terms, so the text stays
    // whole.
    expect([hits('', ''), hits('a', ' ')]).toEqual([[], ['a']]);
  });
});

describe('threads', () => {
  const working = (id: string, status: WobbaThread['status'], createdAt: number): WobbaThread => ({
    ...thread(id, `${id}-alias`),
    status,
    createdAt,
  });
  const report = (child: string, createdAt: number, text: string) => ({
    ...userText(`r${createdAt}`, createdAt),
    text: `[子会话${text}] 你派出的子会话 ${child}\n\n${text}`,
  });

  test('a finished thread takes the status of its latest report; a running or stopped one keeps its own', () => {
    // The newer report stands first, so the latest must be found by its time and not by its
    // position. It names the thread by its alias, and the plain agent text is no report.
    const reports = reportsFromMessages([
      report('a-alias', 5, '受阻'),
      report('a-alias', 3, '完成'),
      report('b', 5, '完成'),
      agentText('x'),
    ]);
    const threads = [working('a', 'done', 1), working('b', 'running', 1), working('c', 'waiting', 1)];
    // Thread `b` keeps running despite a report of completion. `c` has no report, so its summary
    // is empty and its creation serves as its time.
    expect(threadActivity(threads, reports)).toMatchObject([
      { id: 'thread:a', status: 'failed', summary: '受阻', atMs: 5, startedAtMs: 1 },
      { status: 'running' },
      { status: 'done', summary: '', atMs: 1 },
    ]);
  });

  test('live threads are sorted by their start, after those that wait for a takeover', () => {
    const items = threadActivity([
      working('run', 'running', 1),
      working('late', 'done', 9),
      working('early', 'running', 5),
      working('over', 'done', 3),
    ]);
    // Waiting for a takeover makes even the finished `late` a live thread and replaces the status
    // of the running `early`. Both precede `run`, although that started first.
    const { live, timeline } = splitLiveThreads(items, new Set(['late', 'early']));
    expect(live.map(({ item }) => [item.sessionId, item.status])).toEqual([
      ['early', 'waiting'],
      ['late', 'waiting'],
      ['run', 'running'],
    ]);
    expect(timeline.map(({ sessionId }) => sessionId)).toEqual(['over']);
  });

  test('the steps of a started agent follow the call that started it', () => {
    // One character more than 2000, to show that the detail keeps the whole result while the short
    // form is cut to 121 characters.
    const child = toolCall('child', { name: 'LS', result: 'x'.repeat(2001) });
    const messages = [
      toolCall('later', {}, { createdAt: 2 }),
      agentText('said'),
      toolCall('first', {}, { createdAt: 1, children: [child] }),
    ];
    expect(
      stepsFromMessages(messages).map(({ id, result, detail }) => [id, result.length, detail.length]),
    ).toEqual([
      ['first', 0, 0],
      ['child', 121, 2001],
      ['later', 0, 0],
    ]);
  });
});

describe('schedules', () => {
  const task = (id: string, extra: object = {}, next: number | null = null) => ({
    id,
    name: id,
    schedule: { kind: 'manual' as const },
    state: { outcomes: [], next_run_at: next },
    ...extra,
  });

  test('a persona has the tasks of its conversations and of its folder, the next one first', () => {
    // Each task tests one way to belong: by a conversation of the persona, by one of its threads,
    // or by its folder, where a slash at the end makes no difference. `other` has none of these. A
    // task without a next run comes last.
    const tasks = [
      task('never', { session_id: 'xena-old' }),
      task('late', { session_id: 'task' }, 9),
      task('other', { session_id: 'x', workdir: '/b' }, 1),
      task('soon', { session_id: 'x', workdir: '/a/' }, 2),
    ];
    const own = wobbaScheduledTasks(tasks, { ...XENA, workdir: '/a' }, [thread('task')]);
    expect(own.map(({ id }) => id)).toEqual(['soon', 'late', 'never']);
    expect(wobbaScheduledTasks([task('a', { workdir: '/' })], XENA, [])).toEqual([]);
  });

  // Uneven intervals are rounded to whole units: 90 s are 1.5 minutes and show as 2, 5400 s are
  // 1.5 hours and show as 2. 30 s show as one minute, not as zero.
  test.each([
    [30, 'Every minute'],
    [90, 'Every 2 minutes'],
    [5400, 'Every 2 hours'],
    [86_400, 'Every day'],
  ])('%i s: %s', (every_seconds, label) =>
    expect(scheduleLabel({ kind: 'every', every_seconds })).toBe(label),
  );

  // Eight in the evening in Berlin is four in the morning of January 2 in Tokyo, so 09:00 there is
  // still to come "Today". 01:00 there is over and gets its date instead, like 19:00 in Berlin. A
  // time without a zone is read in the task's zone, which is named only where it differs from the
  // viewer's. What can't be read as a time is just "Once".
  test.each([
    ['2030-01-02T09:00:00', 'Asia/Tokyo', 'Today 09:00 (Tokyo)'],
    ['2030-01-02T00:00:00Z', 'Asia/Tokyo', 'Today 09:00 (Tokyo)'],
    ['2030-01-02T01:00:00', 'Asia/Tokyo', 'Jan 2, 01:00 (Tokyo)'],
    ['2030-01-01T21:00:00', 'Europe/Berlin', 'Today 21:00'],
    ['2030-01-01T19:00:00', 'Europe/Berlin', 'Jan 1, 19:00'],
    ['2030-01-02T08:00:00Z', undefined, 'Tomorrow 09:00'],
    ['soon', 'Asia/Tokyo', 'Once'],
  ])('at eight in the evening in Berlin, %s in the zone %s is “%s”', (at, timezone, label) => {
    // Must come before the `new Date` below, which reads its text as local time.
    vi.stubEnv('TZ', 'Europe/Berlin');
    expect(scheduleLabel({ kind: 'at', at }, new Date('2030-01-01T20:00'), timezone)).toBe(label);
    vi.unstubAllEnvs();
  });

  test('a task with a run under way shows as running, whatever its status', () => {
    // All three tasks share the two errors in a row, so the labels show what takes precedence: a
    // run under way, then a pause, then the failure.
    const state = { outcomes: [], consecutive_errors: 2 };
    expect([
      scheduleStatus({ status: 'paused', state: { ...state, running_since: 5 } }),
      scheduleStatus({ enabled: false, state }),
      scheduleStatus({ state }),
    ]).toEqual([
      { label: 'Running now', tone: 'active' },
      { label: 'Paused', tone: 'muted' },
      { label: 'Last run failed', tone: 'error' },
    ]);
  });
});

test('settings show a short folder, and the efforts that the model knows', () => {
  // The home folder becomes "~", and of the rest only the last two parts remain. The separator of
  // the path is kept, and a slash at its end is dropped.
  expect([
    compactWorkdirLabel('/Users/ann/projects/company/platform/services/app/'),
    compactWorkdirLabel('/opt/very/long/path/to/the/repo'),
    compactWorkdirLabel('C:\\Users\\ann\\projects\\company\\platform\\app'),
  ]).toEqual(['~/…/services/app', '/…/the/repo', '~\\…\\platform\\app']);
  // The unknown "turbo" is left out, and "default" moves to the front. Without a known model
  // "high" is not among the levels, so the choice falls back to "default".
  const levels = wobbaEffortLevels({ supportedReasoningEfforts: ['high', 'default', 'turbo'] });
  expect([levels, effortForModel('high', levels), effortForModel('high', wobbaEffortLevels(null))]).toEqual([
    ['default', 'high'],
    'high',
    'default',
  ]);
});
