import { expect, onTestFinished, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { forgetOnMachineReturn, onMachineReturn } from '../machines/machineReturns';
import { storage } from '../store/storage';
import { machineRow, sessionRow } from '../store/testRecords.fixture';
import { addLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { featurePorts } from './featurePorts';
import { watchMachineReturns } from './machineReturnWatch';

const machine = (id: string, active: boolean, activeAt = Date.now()) => machineRow({ id, active, activeAt });

test('a machine is announced with its conversations when it comes online and when the connection is back', () => {
  const reconnected = vi.spyOn(apiSocket, 'onReconnected');
  const gitStatus = vi.spyOn(featurePorts, 'invalidateGitStatus');
  const events: string[] = [];
  const invalidatePendingQueue = vi.fn();
  const refreshOpenSessionMessages = vi.fn();
  const hasFailedCalls = vi.spyOn(apiSocket, 'hasFailedCalls').mockReturnValue(false);
  watchMachineReturns({ invalidatePendingQueue, refreshOpenSessionMessages });
  const connect = () => reconnected.mock.calls[0]?.[0]();
  const { applyMachines, applySessions, setLocalMachineId } = storage.getState();
  const metadata = (machineId: string) => ({ ...sessionRow().metadata, path: '/', host: 'h', machineId });
  applySessions([
    { ...sessionRow(), id: 'shown', metadata: metadata('m') },
    { ...sessionRow(), id: 'hidden', metadata: metadata('m') },
    { ...sessionRow(), id: 'elsewhere', metadata: metadata('other') },
  ]);
  addLiveSubscriber('shown');
  addLiveSubscriber('elsewhere');
  for (const name of ['m', 'other', 'shown', 'hidden', 'elsewhere']) {
    onMachineReturn([name], ({ isInitial }) => events.push(isInitial ? `${name} is there` : name));
  }
  forgetOnMachineReturn((ids) => events.push(`forget ${[...ids]}`));
  const takeEvents = () => events.splice(0);

  // Machines found at the start haven't returned, but a view may have called them too early.
  applyMachines([machine('m', true), machine('other', true, 0), machine('there', true)]);
  expect(takeEvents()).toEqual(['m is there', 'shown is there', 'hidden is there']);
  connect();
  expect(takeEvents()).toEqual(['m is there', 'shown is there', 'hidden is there']);
  applyMachines([machine('m', false)]);
  expect(takeEvents()).toEqual([]);
  invalidatePendingQueue.mockClear();
  applyMachines([machine('m', true)]);
  expect(takeEvents()).toEqual(['forget m', 'm', 'shown', 'hidden']);
  expect([gitStatus.mock.calls, invalidatePendingQueue.mock.calls]).toEqual([[['shown']], [['shown']]]);
  expect(refreshOpenSessionMessages.mock.calls).toEqual([['machine-return', ['shown']]]);
  // A heartbeat.
  applyMachines([machine('m', true)]);
  expect(takeEvents()).toEqual([]);
  connect();
  expect(takeEvents()).toEqual(['forget m,there', 'm', 'shown', 'hidden']);
  // This device reaches its own machine whatever the server says.
  setLocalMachineId('other');
  expect(takeEvents()).toEqual(['forget other', 'other', 'elsewhere']);
  // A view may show a fallback for the answer that never came.
  applyMachines([], true);
  hasFailedCalls.mockReturnValue(true);
  applyMachines([machine('m', true)]);
  expect(takeEvents()).toEqual(['forget m', 'm', 'shown', 'hidden']);
  // This device has slept.
  vi.setSystemTime(Date.now() + 600_000);
  onTestFinished(() => void vi.useRealTimers());
  connect();
  expect(takeEvents()).toEqual([]);
  applyMachines([machine('m', true)]);
  expect(takeEvents()).toEqual(['forget m', 'm', 'shown', 'hidden']);
});
