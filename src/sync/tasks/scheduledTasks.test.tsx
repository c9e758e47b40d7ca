// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { apiSocket } from '../apiSocket';
import { publishAppEvent } from '../machines/appEvents';
import type { ScheduledTask } from '../ops/scheduledTasks';
import { subscribeScheduledTasks } from './scheduledTasksReader';
import { scheduledBadgeLabel, scheduledBadgeOf, useScheduledBadge } from './useScheduledBadge';

const task = (id: string, more: Partial<ScheduledTask> = {}): ScheduledTask => ({
  id,
  name: id,
  schedule: { kind: 'manual' },
  state: { outcomes: [] },
  ...more,
});

const settled = () => new Promise<void>((resolve) => setImmediate(resolve));

test('a machine that tells of a change wakes those who show its tasks', () => {
  const heard: string[] = [];
  const ends = ['m', 'n'].map((id) => subscribeScheduledTasks(id, () => heard.push(id)));
  publishAppEvent('norvo:scheduled-tasks-updated', { machineId: 'm' });
  expect(heard).toEqual(['m']);
  publishAppEvent('norvo:scheduled-tasks-updated', { machineId: null });
  expect(heard).toEqual(['m', 'm', 'n']);
  for (const end of ends) end();
});

test.each([
  [{ status: 'paused' }, { count: 0, attention: 0 }],
  [{ state: { outcomes: [], last_status: 'failed', consecutive_errors: 0 } }, { count: 1, attention: 0 }],
  [{ state: { outcomes: [], last_status: 'failed', consecutive_errors: 2 } }, { count: 1, attention: 1 }],
  [{ state: { outcomes: [{ errored: true }] } }, { count: 1, attention: 1 }],
  [{ state: { outcomes: [{ errored: true, reported: true }] } }, { count: 1, attention: 0 }],
])('a task with %j counts as %j', (fields, badge) => {
  expect(scheduledBadgeOf([task('a', fields)])).toEqual(badge);
});

test('a badge counts up to 99 and is gone at 0', () => {
  const labels = [0, 99, 100].map((count) => scheduledBadgeLabel({ count, attention: 0 }));
  expect(labels).toEqual([null, '99', '99+']);
});

test('badges of one machine share their reads', async () => {
  const machine = vi.spyOn(apiSocket, 'machineRPC').mockResolvedValue({ tasks: [{ id: 'a' }] });
  const badges = [drawHook(() => useScheduledBadge('m')), drawHook(() => useScheduledBadge('m'))];
  expect(drawHook(() => useScheduledBadge(null)).now()).toEqual({ count: 0, attention: 0 });
  await act(settled);
  expect(badges.map((badge) => badge.now().count)).toEqual([1, 1]);
  expect(machine).toHaveBeenCalledTimes(1);
});
