import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { rpcCall } from '@/rpc/client';
import { connectInteractionTarget, readInteractionCard } from './interactionProbe';

vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));
vi.mock('@/sync/daemonTransport', () => ({ isMachineThisComputer: async () => false }));

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(rpcCall).mockReset();
});
afterEach(() => {
  vi.useRealTimers();
});

const outcomeOf = async (result: Promise<unknown>) => {
  const outcome = result.then(
    () => 'reached',
    (error: Error) => error.message,
  );
  await vi.runAllTimersAsync();
  return outcome;
};

test.each([
  [['Socket not connected', 'Timeout'], { capabilities: [] }, 'reached', 3],
  [['Socket not connected', 'Socket not connected', 'Socket not connected'], {}, 'Socket not connected', 3],
  [['RPC call timed out: __rpc.hello'], {}, 'RPC call timed out: __rpc.hello', 1],
  [['method not found'], {}, 'method not found', 1],
  [[], { version: '1' }, 'The computer did not say what it can do', 1],
])('after the failures %j a machine is %s', async (failures, answer, outcome, calls) => {
  for (const failure of failures) vi.mocked(rpcCall).mockRejectedValueOnce(new Error(failure));
  vi.mocked(rpcCall).mockResolvedValue(answer);
  expect(await outcomeOf(connectInteractionTarget({ machineId: 'm1' }))).toBe(outcome);
  expect(rpcCall).toHaveBeenCalledTimes(calls);
});

test('a card that its machine does not know is not asked for again', async () => {
  vi.mocked(rpcCall).mockRejectedValue(new Error('card c9 not found'));
  expect(await readInteractionCard('m1', 'c9')).toBeNull();
  expect(rpcCall).toHaveBeenCalledTimes(1);
});
