import { expect, test } from 'vitest';
import { LlmProfileSchema } from './llmProfile';
import { buildSources, type ModelSourcesData, wobbaPickerData } from './modelSources';
import { barSegments, formatResetTime, windowReading, windowSubline } from './quotaRows';
import { sourceQuotaView } from './quotaView';
import { vendorQuotasOf } from './vendorQuota';

// A Thursday.
const NOW = new Date(2026, 6, 23, 10).getTime();
const inMinutes = (minutes: number) => NOW / 1000 + minutes * 60;

const viewOf = (profile: object, change: Partial<ModelSourcesData>) => {
  const profiles = [LlmProfileSchema.parse({ name: 'Oak', chat: { model: 'OAK-1' }, ...profile })];
  const data = { ...wobbaPickerData(profiles, 'a', true), ...change };
  const [source] = buildSources(data);
  return source ? sourceQuotaView(source, data, NOW) : null;
};
const vendorView = (quota: object) =>
  viewOf({ id: 'sub-wood:oak' }, { vendorQuota: vendorQuotasOf({ vendorQuota: { wood: quota } }) });
const windowsView = (windows: object) => vendorView({ windows });

test.each([
  [-1, null],
  [0.2, 'in 1 min'],
  [42, 'in 42 min'],
  [359, 'in 6 h'],
  [360, 'today 16:00'],
  [23 * 60 + 5, 'tomorrow 09:05'],
  [2 * 1440, 'Sat 10:00'],
  [5 * 1440, 'next Tue 10:00'],
  [12 * 1440, 'Aug 4, 10:00'],
])('a reset in %f minutes is %s', (minutes, text) => {
  expect(formatResetTime(inMinutes(minutes), NOW)).toBe(text);
});

test('a reset may also be a date, which may be unreadable', () => {
  expect(formatResetTime(new Date(inMinutes(42) * 1000).toISOString(), NOW)).toBe('in 42 min');
  expect(formatResetTime('soon', NOW)).toBeNull();
});

test.each([
  ['the week', { fiveHour: 80, weekly: 40 }, 'Weekly 40% used'],
  ['the longest window', { window_90m: 5, window_2880m: 50, fiveHour: 80 }, '2-day 50% used'],
  [
    'the scarcest model, if nothing else is limited',
    { weeklyOpus: 30, weeklySonnet: 55 },
    'Claude Sonnet 55% used',
  ],
  ['a limit that is used up', { weekly: 40, window_90m: 100 }, '2-hour used up'],
  ['extra usage last', { overage: 60, weeklyOpus: 30 }, 'Extra usage 60% used'],
])('%s stands for all limits', (_, used, text) => {
  const windows = Object.fromEntries(
    Object.entries(used).map(([key, usedPercent]) => [key, { usedPercent }]),
  );
  expect(windowsView(windows)?.summary?.text).toBe(text);
});

test('a limit that is used up says when it resets', () => {
  const view = windowsView({ fiveHour: { usedPercent: 99.6, resetsAt: inMinutes(42) } });
  expect(view?.summary).toEqual({ text: '5-hour used up · Resets in 42 min', red: true });
  expect(view?.rows.map(windowReading)).toEqual([{ text: 'Used up', red: true }]);
});

test('each limit has a row, as far as it can be named and is in force', () => {
  const view = vendorView({
    windows: {
      overage: { usedPercent: 1, status: 'rejected' },
      mystery: { usedPercent: 1 },
      weeklyOpus: { usedPercent: 2 },
      weekly: { usedPercent: 3 },
    },
    buckets: [
      { modelId: 'oak-1', usedPercent: 4, resetsAt: inMinutes(42) },
      { modelId: 'elm', usedPercent: 5 },
    ],
    credits: { hasCredits: true, balance: '2500.5' },
  });
  expect(view?.rows.map(({ name }) => name)).toEqual(['Weekly · all models', 'Claude Opus', 'Oak']);
  expect(view?.note).toBe('Plus 2,500 extra credits');
});

test.each([
  [{ usedPercent: 20, restorePercent: 30 }, { solid: 0, light: 20, red: false }, '30% back in 42 min'],
  [{ usedPercent: 95, restorePercent: 0 }, { solid: 95, light: 0, red: true }, null],
  [{ usedPercent: 89 }, { solid: 89, light: 0, red: false }, 'Resets in 42 min'],
])('the bar and what happens next, of %j', (used, bar, line) => {
  const row = { key: 'k', name: 'K', short: 'K', lengthMins: 1, resetsAt: inMinutes(42), ...used };
  expect([barSegments(row), windowSubline(row, NOW)]).toEqual([bar, line]);
});

test.each([
  [-2, '¥0.00', true, 'Balance too low', true],
  [5, '¥5.00', true, 'Balance ¥5.00', false],
  [5.01, '¥5.01', false, 'Balance ¥5.01', false],
])('a balance of %f', (balanceYuan, amount, red, text, summaryRed) => {
  const view = viewOf(
    { id: 'a', isProxy: true },
    { managedBalanceStatus: { balanceYuan, totalTopUp: 9, totalUsed: 4 } },
  );
  expect(view?.balance).toEqual({ amount, red, detail: 'Topped up ¥9.00 · used ¥4.00' });
  expect(view?.summary).toEqual({ text, red: summaryRed });
});

test('a team has its limits in figures, or else in words', () => {
  const team = { id: 'a', isProxy: true, pickerGroup: 'Garden (0%)' };
  const windows = [
    { key: 'weekly', usedPercent: 40 },
    { usedPercent: 'many' },
    { model: 'oak', name: ' ', usedPercent: 7 },
  ];
  expect(viewOf({ ...team, poolQuota: { windows } }, {})?.rows.map(({ name }) => name)).toEqual([
    'Weekly · all models',
    'oak',
  ]);
  expect(viewOf(team, {})?.summary).toEqual({ text: 'Used up', red: true });
});

test('what is not known yet, or cannot be read', () => {
  expect(viewOf({ id: 'sub-wood:oak' }, { vendorQuota: null })).toBeNull();
  expect(viewOf({ id: 'sub-wood:oak' }, { vendorQuota: {} })?.summary?.text).toBe('…');
  expect(vendorView({ error: 'No access' })?.summary).toMatchObject({ retry: true });
  expect(viewOf({ id: 'a', isProxy: true }, { signedIn: false, managedBalance: 'Balance ¥1' })).toBeNull();
});
