// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { apiSocket } from '../apiSocket';
import { publishAppEvent } from '../machines/appEvents';
import { type ScheduledTask, subscribeScheduledTasks } from '../ops/scheduledTasks';
import { scheduledBadgeOf, useScheduledBadge } from './useScheduledBadge';

const task = (id: string, more: Partial<ScheduledTask> = {}): ScheduledTask => ({
  id,
  name: id,
  schedule: { kind: 'manual' },
  state: { outcomes: [] },
  ...more,
});

const settled = () => new Promise<void>((resolve) => setImmediate(resolve));

test('a change on a machine notifies the views that show its tasks', () => {
  const notified: string[] = [];
  const ends = ['m', 'n'].map((id) => subscribeScheduledTasks(id, () => notified.push(id)));
  publishAppEvent('norvo:scheduled-tasks-updated', { machineId: 'm' });
  expect(notified).toEqual(['m']);
  publishAppEvent('norvo:scheduled-tasks-updated', { machineId: null });
  expect(notified).toEqual(['m', 'm', 'n']);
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

test('badges of one machine share their reads', async () => {
  const machine = vi.spyOn(apiSocket, 'machineRPC').mockResolvedValue({ tasks: [{ id: 'a' }] });
  const badges = [drawHook(() => useScheduledBadge('m')), drawHook(() => useScheduledBadge('m'))];
  expect(drawHook(() => useScheduledBadge(null)).now()).toEqual({ count: 0, attention: 0 });
  await act(settled);
  expect(badges.map((badge) => badge.now().count)).toEqual([1, 1]);
  expect(machine).toHaveBeenCalledTimes(1);
});
