// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { Modal } from '@/modal/modalManager';
import { apiSocket } from '@/sync/apiSocket';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { drawHook } from '@/utils/drawHook.fixture';
import { useScheduledTasks } from './useScheduledTasks';
import { useWholeScheduledTask } from './useWholeScheduledTask';

// Vitest moves this call above the imports, so the hooks get the replacement and behave as on a
// screen in focus.
vi.mock('expo-router', () => ({ useIsFocused: () => true }));

/**
 * Holds each request until the test answers it by its index, in the order in which the requests
 * were made. This lets a test answer them late or out of order.
 */
const machine = manualCalls<[machineId: string, method: string, params: unknown], unknown>();
/**
 * setImmediate runs after the promise callbacks that are already queued, and act applies the state
 * updates they cause. Without this wait, a test would look at the hook too early.
 */
const settled = () => act(() => new Promise<void>((resolve) => setImmediate(resolve)));
const calls = () => machine.calls.map(({ args: [id, method] }) => `${id} ${method}`);
const answer = async (index: number, result: unknown) => {
  await machine.answer(index, result);
  await settled();
};

beforeEach(() => {
  // Emptied in place, so that index 0 is the first request of each test. The tests also use
  // different machine ids, so no list loaded for one of them can show up in another.
  machine.calls.length = 0;
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation((id, method, params) =>
    machine.call(id, method, params),
  );
});

test('another machine starts with an empty list, and a late answer of the first one is dropped', async () => {
  const hook = drawHook(() => useScheduledTasks({ machineId: 'a' }));
  await settled();
  hook.draw(() => useScheduledTasks({ machineId: 'b' }));
  await settled();
  // Request 0 belongs to machine a, but the hook already shows b, whose own request 1 is still
  // open.
  await answer(0, { tasks: [{ id: 'of a' }] });
  expect(hook.now().tasks).toEqual([]);
  await act(async () => machine.calls[1]?.reject(new Error('machine is offline')));
  await settled();
  expect(hook.now()).toMatchObject({ tasks: [], error: new Error('machine is offline') });
});

test('a deleted task disappears at once, even if the list fails to load afterwards', async () => {
  const hook = drawHook(() => useScheduledTasks({ machineId: 'c' }));
  await settled();
  await answer(0, { tasks: [{ id: 'x' }, { id: 'y' }] });
  // The expectation is attached before the answer arrives. Otherwise the promise would reject with
  // nobody listening, which Vitest reports as an unhandled error.
  const refused = expect(hook.now().deleteTask('x')).rejects.toThrow('Failed to delete task');
  await answer(1, { success: false });
  await refused;
  // A refused deletion is followed by a reload too, which is request 2.
  await answer(2, { tasks: [{ id: 'x' }, { id: 'y' }] });
  expect(hook.now().tasks).toHaveLength(2);

  const deleted = hook.now().deleteTask('x');
  await answer(3, { success: true });
  await deleted;
  // The reload, request 4, is still open here, so the row is gone because of the deletion itself
  // and not because of a new list.
  expect(hook.now().tasks).toMatchObject([{ id: 'y' }]);
  await act(async () => machine.calls[4]?.reject(new Error('away')));
  await settled();
  expect(hook.now()).toMatchObject({ tasks: [{ id: 'y' }], error: new Error('away') });
});

test('a change resolves once the list shows it', async () => {
  const hook = drawHook(() => useScheduledTasks({ machineId: 'd' }));
  await settled();
  await answer(0, { tasks: [{ id: 'x' }] });
  const run = hook.now().runTaskNow('x');
  // The successful run causes the reload that becomes request 2. The promise is awaited only after
  // that has been answered, and then the list already has the new name.
  await answer(1, { success: true, sessionId: 's' });
  expect(calls()).toEqual(['d list-scheduled-tasks', 'd run-scheduled-task-now', 'd list-scheduled-tasks']);
  await answer(2, { tasks: [{ id: 'x', name: 'ran' }] });
  expect(await run).toEqual({ sessionId: 's' });
  expect(hook.now().tasks).toMatchObject([{ name: 'ran' }]);
  // Without a machine there is nothing to run, and the call resolves with an empty object instead
  // of failing.
  expect(
    await drawHook(() => useScheduledTasks({ machineId: null }))
      .now()
      .runTaskNow('x'),
  ).toEqual({});
});

test('a reminder that is over is reopened with its new time, which stays if that is refused', async () => {
  const alert = vi.spyOn(Modal, 'alert').mockReturnValue(undefined);
  const hook = drawHook(() => useScheduledTasks({ machineId: 'f' }));
  await settled();
  // The stored time is in the past and the new one far in the future, so isDueAgain holds against
  // the real clock.
  const listed = { id: 'x', status: 'completed', schedule: { kind: 'at', at: '2020-01-01T09:00:00' } };
  await answer(0, { tasks: [listed] });
  const saved = hook.now().updateTask('x', { schedule: { kind: 'at', at: '2999-01-01T09:00:00' } });
  await answer(1, { success: true });
  // Request 2 is the reload after the update. The status is sent as request 3 while that is still
  // open, so reopening doesn't wait for the list.
  expect(machine.calls[3]?.args).toEqual(['f', 'set-scheduled-task-status', { id: 'x', status: 'active' }]);
  await answer(3, { success: false, error: 'The disk is full' });
  await answer(2, { tasks: [listed] });
  await answer(4, { tasks: [listed] });
  // The refusal is only shown in an alert. The save still resolves, because the new time has
  // already been stored.
  await saved;
  expect(alert).toHaveBeenCalledWith('Reopen', 'The disk is full');
});

test("a new task gets this device's time zone, and still exists if that is refused", async () => {
  const alert = vi.spyOn(Modal, 'alert').mockReturnValue(undefined);
  const hook = drawHook(() => useScheduledTasks({ machineId: 'e' }));
  await settled();
  await answer(0, { tasks: [] });
  const created = hook
    .now()
    .createTask({ task_prompt: 'Sow', schedule: { kind: 'cron', expr: '0 9 * * *' } });
  // The machine answers with a zone other than the device's, which is why a second request has to
  // set it.
  await answer(1, { success: true, task: { id: 'x', timezone: 'Pacific/Marquesas', schedule: {} } });
  const timezone = Intl.DateTimeFormat().resolvedOptions().timeZone;
  expect(machine.calls[3]?.args).toMatchObject(['e', 'update-scheduled-task', { id: 'x', timezone }]);
  await answer(3, { success: false, error: 'The disk is full' });
  await answer(2, { tasks: [{ id: 'x' }] });
  await answer(4, { tasks: [{ id: 'x' }] });
  // The task was created before its zone was refused, so the caller gets the task and the user an
  // alert. A rejection here would suggest that nothing had been created.
  expect(await created).toMatchObject({ id: 'x' });
  expect(alert).toHaveBeenCalledWith('Could not set the time zone of the new task', 'The disk is full');
});

test('a prompt that lists leave out is loaded again whenever the task has changed', async () => {
  // Like an entry of a list, this has no prompt and no outcomes. Only updated_at differs between
  // the two drawings below, so it alone causes the second request.
  const listed = (updated_at: number): ScheduledTask => ({
    id: 'x',
    name: 'x',
    updated_at,
    schedule: { kind: 'manual' },
    state: { outcomes: [] },
  });
  const hook = drawHook(() => useWholeScheduledTask(listed(1), 'm'));
  await settled();
  await answer(0, { task: { id: 'x', task_prompt: 'old', state: { outcomes: [{ session_id: 's' }] } } });
  expect(hook.now().task).toMatchObject({ task_prompt: 'old', state: { outcomes: [{ session_id: 's' }] } });
  hook.draw(() => useWholeScheduledTask(listed(2), 'm'));
  await settled();
  await answer(1, { task: { id: 'x', task_prompt: 'new' } });
  expect(hook.now().task.task_prompt).toBe('new');

  // The saved text is shown without a further answer from the machine, so the old prompt doesn't
  // come back in the meantime.
  act(() => hook.now().promptSaved('saved'));
  await settled();
  expect(hook.now().task.task_prompt).toBe('saved');
});
