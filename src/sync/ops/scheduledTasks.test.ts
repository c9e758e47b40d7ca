import { expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { machineListScheduledTasks, taskLastSessionId, taskStatusOf } from './scheduledTasks';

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
  const [ran, fresh] = await machineListScheduledTasks('m');
  expect(ran?.name).toBe('Mail');
  expect(taskLastSessionId(ran?.state)).toBe('b');
  expect(taskLastSessionId(fresh?.state)).toBeNull();
  expect(fresh?.schedule.kind).toBe('unknown');
  expect(machine.mock.lastCall?.[3]?.omit).toContain('tasks[].task_prompt');
});
