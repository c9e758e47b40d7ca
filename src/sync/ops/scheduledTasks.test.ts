import { expect, test, vi } from 'vitest';
import { UnansweredChange } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import {
  machineListScheduledTasksStrict,
  machineUpdateScheduledTask,
  taskLastSessionId,
  taskStatusOf,
} from './scheduledTasks';

test.each([
  [{ status: 'completed', enabled: false }, 'completed'],
  [{ enabled: false }, 'paused'],
  [{}, 'active'],
])('%j is %s', (task, status) => {
  expect(taskStatusOf(task)).toBe(status);
});

test('the last run is the newest that did more than look for work', async () => {
  const outcomes = [{ session_id: 'a' }, { session_id: 'b' }, { session_id: 'c', probe_result: 'idle' }];
  const machine = vi.spyOn(apiSocket, 'machineRPC');
  machine.mockResolvedValue({
    tasks: [
      { id: 't', name: 'Mail', state: { outcomes } },
      { id: 'new', schedule: { kind: 'lunar' } },
    ],
  });
  const [ran, fresh] = await machineListScheduledTasksStrict('m');
  expect(ran?.name).toBe('Mail');
  expect(taskLastSessionId(ran?.state)).toBe('b');
  expect(taskLastSessionId(fresh?.state)).toBeNull();
  expect(fresh?.schedule.kind).toBe('unknown');
  expect(machine.mock.lastCall?.[3]?.omit).toContain('tasks[].task_prompt');
});

test('a change whose answer is lost counts as made though the machine has added fields', async () => {
  const schedule = { kind: 'every', every_seconds: 60 };
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(async (_machine, method) => {
    if (method === 'update-scheduled-task') throw new UnansweredChange('operation has timed out');
    return { success: true, task: { id: 't', schedule: { ...schedule, anchor: null } } };
  });
  expect(await machineUpdateScheduledTask('m', 't', { schedule })).toEqual({ success: true });
});
