// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import { storage } from '@/sync/store/storage';
import { buildTaskList } from '@/sync/tasks/taskList';
import { TASK_REMOVE_CAPABILITY } from '@/sync/tasks/taskRemoval';
import { card, item, response, thread } from '@/sync/tasks/workItems.fixture';
import { useWorkItemsStore, workItemsKey } from '@/sync/tasks/workItemsStore';
import { drawHook } from '@/utils/drawHook.fixture';
import { useTaskRemove } from './useTaskRemove';

const machine = vi.hoisted(() => ({ machineWobbaTaskRemove: vi.fn() }));
vi.mock('@/sync/ops/wobbas', () => machine);

const WOBBA = { id: 'w', name: 'W', isDefault: false, mainThreadId: 's' };

const { open } = buildTaskList(
  response({
    items: [
      item('busy', {
        threads: [thread('a', 'running'), thread('b', 'running'), thread('c', 'failed')],
        cards: [card('d')],
      }),
      item('idle'),
    ],
    unlinked: { threads: [thread('loose', 'running')] },
  }),
);
const taskOf = (taskId: string) => open.find((task) => task.taskId === taskId) ?? expect.fail('no task');
const removed = () => [
  ...(useWorkItemsStore.getState().pages.get(workItemsKey('m', 'w'))?.removedTodoIds ?? []),
];

beforeEach(() => {
  vi.restoreAllMocks();
  machine.machineWobbaTaskRemove.mockReset();
  useWorkItemsStore.setState({ pages: new Map() });
  storage.setState({
    daemonInfoByMachine: new Map([['m', { version: '1', capabilities: [TASK_REMOVE_CAPABILITY] }]]),
  });
});

test('asks for a confirmation that says what will end, removes the task, and keeps it out of the loaded pages', async () => {
  const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValue(true);
  const onRemoved = vi.fn();
  const remove = drawHook(() => useTaskRemove(WOBBA, 'm', onRemoved)).now();
  await act(async () => remove?.(taskOf('item:busy')));
  await act(async () => remove?.(taskOf('thread:loose')));
  expect(confirm.mock.calls.map(([, body]) => body)).toEqual([
    'This stops 2 running threads.\nThis withdraws 1 unanswered decision.\nThis cannot be undone.',
  ]);
  expect(machine.machineWobbaTaskRemove.mock.calls).toEqual([['m', { wobbaId: 'w', todoId: 'busy' }]]);
  expect(onRemoved).toHaveBeenCalledTimes(1);
  expect(removed()).toEqual(['busy']);
});

test('a task stays when the user declines, or the machine refuses', async () => {
  const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
  machine.machineWobbaTaskRemove.mockRejectedValue(new Error('It is locked'));
  const remove = drawHook(() => useTaskRemove(WOBBA, 'm')).now();
  await act(async () => remove?.(taskOf('item:idle')));
  expect(machine.machineWobbaTaskRemove).not.toHaveBeenCalled();
  await act(async () => remove?.(taskOf('item:idle')));
  expect(confirm.mock.lastCall?.[1]).toBe('This cannot be undone.');
  expect(alert).toHaveBeenCalledWith('It is locked');
  expect(removed()).toEqual([]);
});

test('is not offered if the machine does not support it', () => {
  expect(drawHook(() => useTaskRemove(WOBBA, 'other')).results).toEqual([undefined]);
});
