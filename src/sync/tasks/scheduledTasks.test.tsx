// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { manualCalls } from '@/hooks/manualCalls.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { apiSocket } from '../apiSocket';
import { publishAppEvent } from '../engine/appEvents';
import type { ScheduledTask } from '../ops/scheduledTasks';
import { createScheduledTasksReader, subscribeScheduledTasks } from './scheduledTasksReader';
import { scheduledBadgeLabel, scheduledBadgeOf, useScheduledBadge } from './useScheduledBadge';

const task = (id: string, more: Partial<ScheduledTask> = {}): ScheduledTask => ({
  id,
  name: id,
  schedule: { kind: 'manual' },
  state: { outcomes: [] },
  ...more,
});

function startReader() {
  const lists = manualCalls<[machineId: string], ScheduledTask[]>();
  const time = { ms: 0 };
  return { lists, time, reader: createScheduledTasksReader(lists.call, () => time.ms) };
}

/** Resolves behind everything that is already on its way. */
const settled = () => new Promise<void>((resolve) => setImmediate(resolve));

test('readers share a call, and a list serves for a while', async () => {
  const { lists, time, reader } = startReader();
  const first = Promise.all([reader.read('m'), reader.read('m')]);
  await settled();
  await lists.answer(0, [task('a')]);
  expect(await first).toEqual([[task('a')], [task('a')]]);

  time.ms = 19_999;
  await reader.read('m');
  expect(lists.calls).toHaveLength(1);
  time.ms = 20_000;
  const next = expect(reader.read('m')).rejects.toThrow('away');
  await settled();
  await lists.fail(1, new Error('away'));
  await next;
  expect(reader.cached('m')).toEqual([task('a')]);
});

test.each(['answers', 'fails'])('a forced read asks again after the call on its way %s', async (end) => {
  const { lists, reader } = startReader();
  const before = reader.read('m').catch(() => 'failed');
  await settled();
  const forced = [reader.read('m', { force: true }), reader.read('m')];
  await settled();
  expect(lists.calls).toHaveLength(1);

  if (end === 'answers') await lists.answer(0, [task('old')]);
  else await lists.fail(0, new Error('away'));
  expect(await before).toEqual(end === 'answers' ? [task('old')] : 'failed');
  await settled();
  expect(reader.cached('m')).toBeNull();
  await lists.answer(1, [task('new')]);
  expect(await Promise.all(forced)).toEqual([[task('new')], [task('new')]]);
  expect(reader.cached('m')).toEqual([task('new')]);
  expect(lists.calls).toHaveLength(2);
});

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
