import { expect, test } from 'vitest';
import { deadlineBadge, formatDuration, milestoneLine } from './deadlineLabels';

test.each([
  [-5000, '0m'],
  [59_999, '0m'],
  [3_600_000, '1h00m'],
  [90_000_000, '25h00m'],
  [172_740_000, '47h59m'],
  [172_800_000, '2d0h'],
])('%i ms read %s', (ms, text) => expect(formatDuration(ms)).toBe(text));

test('the minutes left are rounded up, and the minutes overdue down', () => {
  const badge = (state: 'running' | 'unknown' | 'handed_back', nowMs: number) =>
    deadlineBadge({ state, deadlineAtMs: 100_000 }, nowMs);
  expect(badge('running', 39_000)).toEqual({ kind: 'left', minutes: 2 });
  expect(badge('running', 100_000)).toEqual({ kind: 'overdue', minutes: 0 });
  expect(badge('unknown', 161_000)).toEqual({ kind: 'overdue', minutes: 1 });
  expect(badge('handed_back', 161_000)).toBeNull();
});

test('a milestone without a time is new', () => {
  expect(milestoneLine({ lastMilestone: '  built  ' }, 9e9)).toEqual({ ago: '0m', text: 'built' });
  expect(milestoneLine({ lastMilestone: 'built', lastMilestoneAtMs: 0 }, 120_000)?.ago).toBe('2m');
  expect(milestoneLine({ lastMilestone: ' ' }, 0)).toBeNull();
});
