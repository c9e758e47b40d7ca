import { expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { forgetOnMachineReturn, onMachineReturn } from '../machines/machineReturns';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import type { Machine } from '../store/types';
import { addLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { featurePorts } from './featurePorts';
import { watchMachineReturns } from './machineReturnWatch';

const machine = (id: string, active: boolean, activeAt = Date.now()): Machine => ({
  id,
  active,
  activeAt,
  seq: 0,
  createdAt: 0,
  updatedAt: 0,
  metadata: null,
  metadataVersion: 0,
  hostState: null,
  hostStateVersion: 0,
});

test('a machine is announced with its conversations when it comes online and when the connection is back', () => {
  const reconnected = vi.spyOn(apiSocket, 'onReconnected');
  const gitStatus = vi.spyOn(featurePorts, 'invalidateGitStatus');
  const heard: string[] = [];
  const invalidatePendingQueue = vi.fn();
  const hasFailedCalls = vi.spyOn(apiSocket, 'hasFailedCalls').mockReturnValue(false);
  watchMachineReturns({ invalidatePendingQueue });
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
    onMachineReturn([name], ({ isFirstNews }) => heard.push(isFirstNews ? `${name} is there` : name));
  }
  forgetOnMachineReturn((ids) => heard.push(`forget ${[...ids]}`));
  const takeHeard = () => heard.splice(0);

  // What the start finds is not back, but somebody may have asked for it too early.
  applyMachines([machine('m', true), machine('other', true, 0), machine('there', true)]);
  expect(takeHeard()).toEqual(['m is there', 'shown is there', 'hidden is there']);
  connect();
  expect(takeHeard()).toEqual(['m is there', 'shown is there', 'hidden is there']);
  applyMachines([machine('m', false)]);
  expect(takeHeard()).toEqual([]);
  invalidatePendingQueue.mockClear();
  applyMachines([machine('m', true)]);
  expect(takeHeard()).toEqual(['forget m', 'm', 'shown', 'hidden']);
  expect([gitStatus.mock.calls, invalidatePendingQueue.mock.calls]).toEqual([[['shown']], [['shown']]]);
  // A sign of life.
  applyMachines([machine('m', true)]);
  expect(takeHeard()).toEqual([]);
  connect();
  expect(takeHeard()).toEqual(['forget m,there', 'm', 'shown', 'hidden']);
  // This device reaches its own machine whatever the server says.
  setLocalMachineId('other');
  expect(takeHeard()).toEqual(['forget other', 'other', 'elsewhere']);
  // Somebody may show a stand-in for the answer that did not come.
  applyMachines([], true);
  hasFailedCalls.mockReturnValue(true);
  applyMachines([machine('m', true)]);
  expect(takeHeard()).toEqual(['forget m', 'm', 'shown', 'hidden']);
});
