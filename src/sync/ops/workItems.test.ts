import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import {
  machineListSubAgentsConditional,
  machineListWorkItems,
  normalizeBackgroundTaskRecord,
  normalizeBackgroundWorkItem,
} from './workItems';

const machine = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => {
  machine.mockReset();
});

test('whatever a machine reports gives a complete record with known values', () => {
  const unknownItem = {
    id: '',
    kind: 'tool_background_task',
    parentThreadId: null,
    threadId: null,
    status: 'pending',
    title: '',
    subtitle: null,
    createdAt: '',
    updatedAt: '',
    openTarget: null,
    stopAction: null,
  };
  expect(normalizeBackgroundWorkItem('?')).toEqual(unknownItem);
  expect(
    normalizeBackgroundWorkItem({
      id: 'a',
      kind: 'dag_node',
      status: 'queued',
      title: 7,
      openTarget: 'thread',
      stopAction: { method: 'stop-run' },
    }),
  ).toEqual({ ...unknownItem, id: 'a', kind: 'dag_node', stopAction: { method: 'stop-run' } });

  const unknownTask = {
    taskId: '',
    sessionId: '',
    vendor: '',
    category: 'execution',
    taskType: 'other',
    status: 'unknown',
    startedAt: 0,
  };
  expect(normalizeBackgroundTaskRecord(null)).toEqual(unknownTask);
  expect(
    normalizeBackgroundTaskRecord({ category: 'backgroundSession', taskType: 'bash', vendorExtra: [1] }),
  ).toEqual({ ...unknownTask, category: 'background_session', taskType: 'bash', vendorExtra: [1] });
});

test('work that has ended is left out by the relay, and here where a daemon answered in full', async () => {
  machine.mockResolvedValue({
    success: true,
    data: [{ id: 'a', status: 'running' }, { id: 'b', status: 'completed' }, { id: 'c' }],
  });
  const ids = async (inFlightOnly: boolean) =>
    (await machineListWorkItems('m', { sessionId: 's' }, { inFlightOnly })).map(({ id }) => id);
  expect(await ids(true)).toEqual(['a']);
  expect(await ids(false)).toEqual(['a', 'b', 'c']);
  const where = { path: 'data', key: 'status', values: ['pending', 'running'] };
  expect(machine.mock.calls).toEqual([
    ['m', 'list-work-items', { sessionId: 's' }, { where }],
    ['m', 'list-work-items', { sessionId: 's' }, undefined],
  ]);
  machine.mockResolvedValue({ success: true, data: { a: 1 } });
  expect(await ids(false)).toEqual([]);
});

test('sub-agents that have not changed are told apart from none', async () => {
  machine.mockResolvedValueOnce({ notModified: true, etag: 'x' }).mockResolvedValueOnce({ etag: 'y' });
  expect(await machineListSubAgentsConditional('m', { etag: 'x' })).toEqual({ subagents: null, etag: 'x' });
  expect(await machineListSubAgentsConditional('m', { etag: 'x' })).toEqual({ subagents: [], etag: 'y' });
});
