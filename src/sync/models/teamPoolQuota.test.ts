import { expect, test } from 'vitest';
import { QUOTA_GREY, QUOTA_ORANGE, QUOTA_RED } from './quotaTexts';
import {
  cleanQuotaLine,
  hasPerModelQuota,
  poolDetails,
  tenantPoolQuota,
  tenantProviderName,
} from './teamPoolQuota';

const NOW = new Date(2026, 6, 26, 8).getTime();

test.each([
  [
    'Team 本周 62% · 5 小时 8% · 延迟',
    'Team · 62% left this week (out of date)',
    QUOTA_ORANGE,
    '5 小时 8% · 延迟',
  ],
  ['80% · 45%', 'Team · 45% left', QUOTA_GREY, '80% · 45%'],
  ['35% · 20%', 'Team · 20% left', QUOTA_ORANGE, '35% · 20%'],
  ['9% this week', 'Team · 9% left this week', QUOTA_RED, ''],
  ['50% week · 5h 0% · 7/26 9:30', 'Used up · back around 09:30', QUOTA_RED, '5h 0% · 7/26 9:30'],
  ['0% · 07/30 09:30', 'Used up · back around Jul 30, 09:30', QUOTA_RED, '0% · 07/30 09:30'],
  ['old data', 'old data', QUOTA_ORANGE, 'old data'],
  // Inside of other words, those for "old" and "week" say nothing.
  [
    '40% éweek · 50% · goldé · 中文 altё',
    'Team · 40% left',
    QUOTA_GREY,
    '40% éweek · 50% · goldé · 中文 altё',
  ],
])('reads the line “%s”', (line, text, color, detailText) => {
  expect(tenantPoolQuota(line, NOW)).toMatchObject({ text, color, detailText });
});

test('a line without a figure has no reading', () => {
  expect(['', 'Team subscription', 'golden plan'].map((line) => tenantPoolQuota(line, NOW))).toEqual(
    Array(3).fill(null),
  );
});

test('the words that every line of a team has are left out', () => {
  const lines = [
    'Team subscription · 62% this week',
    '팀 구독 · 62%',
    'Team · 62%',
    'Équipe 62%',
    'Team-Abo',
  ];
  expect(lines.map(cleanQuotaLine)).toEqual(['62% this week', '62%', '62%', '62%', null]);
});

test('the line of a group stands in its title, or is the one of all its models', () => {
  expect(poolDetails('Oakwood (62%)', ['50%'])).toBe('62%');
  expect(poolDetails('Oakwood (north)', [' 50%', undefined, '50% '])).toBe('50%');
  expect(poolDetails('Oakwood', ['50%', '40%'])).toBeNull();
  expect(
    [
      ['50%', ' ', '50%'],
      ['50%', '40%'],
    ].map(hasPerModelQuota),
  ).toEqual([false, true]);
});

test.each([
  ['Oakwood · Team subscription (62% this week)', 'Oakwood'],
  ['Oakwood (north)', 'Oakwood (north)'],
  [' ', null],
])('the group “%s” is provided by %s', (title, name) => {
  expect(tenantProviderName(title)).toBe(name);
});
