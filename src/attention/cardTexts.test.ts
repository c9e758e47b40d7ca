import { expect, test } from 'vitest';
import { cronLabel, onceLabel } from '@/sync/tasks/cronLabel';
import { noteTime } from '@/utils/otherClocks';
import { confirmDetailsFor, handoffButtonsFor, handoffDetailsFor, handoffRouteFor } from './cardDetails';
import { handoffSourceFor, humanThreadName, sourceLineFor } from './cardSource';
import { testCard } from './cards.fixture';
import { permissionDetailRows, plainTitle } from './cardTitles';
import { pendingRowLabel, retiredRowLabel } from './pendingLabels';

test.each([
  ['*/15 * * * *', 'Every 15 minutes'],
  ['*/1 * * * *', 'Every minute'],
  ['0 */2 * * *', 'Every 2 hours'],
  ['5 7 * * *', 'Every day at 07:05'],
  ['30 9 * * 1-5', 'Monday to Friday at 09:30'],
  ['0 8 * * 0', 'Every Sunday at 08:00'],
  ['0 8 * * 7', 'Every Sunday at 08:00'],
  ['0 9 1 * *', 'Every month on day 1 at 09:00'],
  ['0 16 31 12 *', 'Today 16:00'],
  // It runs again in a year.
  ['0 15 31 12 *', 'Dec 31, 15:00'],
  ['0 9 1 1 *', 'Tomorrow 09:00'],
  ['0 9 30 12 *', 'Dec 30, 09:00'],
  ['0 9 29 2 *', 'Feb 29, 09:00'],
  ['0 9 31 2 *', null],
  ['0 * * * *', 'Every hour'],
  // A description in words would leave out some of these runs.
  ['0 9 * * 1,3', null],
  ['0 9 */2 * *', null],
  ['0 9 * 3 1', null],
  ['0 9-17 * * 1-5', null],
  ['0,30 9 * * *', null],
  ['*/45 * * * *', null],
  ['bad', null],
])('the schedule %s in words', (expression, label) => {
  expect(cronLabel(expression, new Date(2026, 11, 31, 15))).toBe(label);
});

test('a time in another zone says so, unless both clocks show the same', () => {
  const own = Intl.DateTimeFormat().resolvedOptions().timeZone;
  const daily = (zone: string) => cronLabel('0 9 * * *', new Date(2026, 11, 31), zone);
  expect(daily(own)).toBe('Every day at 09:00');
  expect(daily('Pacific/Marquesas')).toBe('Every day at 09:00 (Marquesas)');
  // "Today" would be ambiguous here.
  const yearly = cronLabel('0 9 31 12 *', new Date(2026, 11, 31), 'Pacific/Marquesas');
  expect(yearly).toBe('Dec 31, 09:00 (Marquesas)');
});

test.each([
  // Written without an offset, it counts on the clocks of the schedule's zone.
  ['2022-03-01T09:30:00', 'Asia/Tokyo', 'Mar 1, 2022, 09:30 (Tokyo)'],
  ['2022-03-01 09:30', 'Asia/Tokyo', 'Mar 1, 2022, 09:30 (Tokyo)'],
  ['2022-03-01T00:30:00Z', 'Asia/Tokyo', 'Mar 1, 2022, 09:30 (Tokyo)'],
  ['2022-03-01T09:30:00', 'Garden/Shed', 'Mar 1, 2022, 09:30 (Shed)'],
  ['2022-03-01T09:30', undefined, 'Mar 1, 2022, 09:30'],
  ['09:00', undefined, '09:00'],
  ['Tuesday 9', undefined, 'Tuesday 9'],
  ['2022-13-01T09:00', undefined, '2022-13-01T09:00'],
  ['2022-02-31T09:00', undefined, '2022-02-31T09:00'],
])('the time %s in the zone %s is %s', (time, timeZone, label) => {
  expect(onceLabel(time, timeZone)).toBe(label);
});

test('a permission shows its input, below the tool if the title does not name it; a schedule what runs when', () => {
  const shownRows = (...call: Parameters<typeof permissionDetailRows>) =>
    permissionDetailRows(...call).map(({ label, value }) => `${label}: ${value}`);
  const prompt = `Open the tap.${'\nWait.'.repeat(200)}`;
  const task = { name: 'Water the beans', cron: '0 19 * * *', prompt };
  const fields = Object.entries(task).map(([label, value]) => ({
    label,
    value,
  }));
  expect(shownRows('CronCreate', task, fields)).toEqual([
    'Task: Water the beans',
    'Time: Every day at 19:00',
    `Prompt: ${prompt}`,
  ]);
  expect(shownRows('CronCreate', { cron: task.cron, prompt }, fields.slice(1))).toEqual([
    'cron: 0 19 * * *',
    `prompt: ${prompt}`,
  ]);
  const rows = [
    { label: 'mcp__bank__send_money', value: '`a`', monospace: true },
    { label: 'Details', value: '## Beds\n- **north** in `src/**/*.ts`\n> see [the plan](x) of __init__.py' },
  ];
  expect(shownRows('mcp__bank__send_money', {}, rows)).toEqual([
    'Tool: bank · send_money',
    'Parameters: `a`',
    'Details: Beds\n· north in src/**/*.ts\nsee the plan (x) of __init__.py',
  ]);
});

test('a title is one line of whole characters without the marks of markdown', () => {
  expect(plainTitle('# Plan\n```js\ncode\n```\n1. sow [beans](b) `now`', 60)).toBe('Plan sow beans now');
  expect(plainTitle('**Drop** orders_2024 and `*_old_*`', 60)).toBe('Drop orders_2024 and *_old_*');
  expect(plainTitle('🌱🌱🌱', 2)).toBe('🌱🌱…');
});

test('a payment of high risk', () => {
  const value = { category: 'money', amount: 12.5, currency: 'CNY', risk: 'high', target: ' ' };
  expect(confirmDetailsFor(testCard({ kind: 'confirm', facts: [{ kind: 'confirm', value }] }))).toEqual({
    categoryLabel: 'Payment',
    highRisk: true,
    rows: [{ label: 'Amount', value: '12.5 CNY' }],
  });
});

test('a hand-off is taken over here, or by the plugin that it names', () => {
  const handoff = (value: object) => {
    const card = testCard({ kind: 'handoff', facts: [{ kind: 'handoff', value }] });
    const details = handoffDetailsFor(card);
    if (!details) throw new Error('No hand-off');
    return details;
  };
  const plugin = { kind: 'plugin-rpc', pluginId: 'p', method: 'open' };
  const details = handoff({
    targetId: 't',
    takeover: [null, { kind: 'plugin-rpc' }, plugin, { kind: 'local' }],
  });
  expect(handoffRouteFor(details, true)).toEqual({ kind: 'local' });
  expect(handoffRouteFor(details, false)).toEqual(plugin);
  expect(handoffButtonsFor(details)).toMatchObject({ takeover: true, done: true });
  const withCode = handoff({ codeLabel: 'Code', timeoutSecs: 60 });
  expect(withCode.codePromptId).toBe('c1');
  expect(handoffButtonsFor(withCode)).toMatchObject({ takeover: false, done: false });
});

test.each([
  [
    { kind: 'permission', sessionId: 's1', wobbaId: 's1', reason: null },
    null,
    'Main conversation · waiting for your approval',
  ],
  [
    { kind: 'confirm', sessionId: 's1', reason: '会话 s1 wants to pay' },
    'Spring beds',
    'Thread “Spring beds”',
  ],
  [{ kind: 'confirm', sessionId: 's1', reason: 'It is dry' }, 's1', 'Thread · It is dry'],
  [{ kind: 'confirm', sessionId: null, reason: 'It is dry' }, null, 'It is dry'],
])('the source of %j', ({ reason, ...card }, threadTitle, line) => {
  const proposal = { rationale: reason };
  expect(sourceLineFor(testCard({ ...card, proposal }), threadTitle)).toBe(line);
});

test('a hand-off from a thread names its persona', () => {
  const card = testCard({ kind: 'handoff', sessionId: 's1', wobbaId: 'main' });
  expect(handoffSourceFor(card, ' Clover ', 'Buy seeds')).toEqual({ lead: 'Clover', thread: 'Buy seeds' });
  expect(handoffSourceFor({ ...card, sessionId: 'main' }, 'Clover', null)).toBeNull();
});

test.each(['see https://x.test', 'host 10.0.0.12', './src', ' '])('%j is no name for a thread', (name) => {
  expect(humanThreadName(name)).toBeNull();
});

test('a card says what can be done with it, and what became of it', () => {
  const overdue = testCard({ blocking: true, deadlineMs: 5 });
  expect(pendingRowLabel(testCard(), 999, false)).toBe('Answer');
  // The machine ends the request while nobody knows its clock.
  expect(pendingRowLabel(overdue, 999, false)).toBe('Answer');
  noteTime('m1', Date.now());
  expect(pendingRowLabel(overdue, 999, false)).toBe('Expired');
  expect(pendingRowLabel(testCard({ status: 'expired' }), 999, false)).toBe('Expired. Tap to restart');
  const ended = { ...testCard({ status: 'expired' }), endedByContinuation: true };
  expect(retiredRowLabel(ended)).toBe('Not approved: the conversation went on');
});
