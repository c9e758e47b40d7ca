/*
 * Runs the request for a daemon's version and capabilities against a spied `machineRPC`, and reads
 * the outcome from the real store. The store and the spy are shared, so both are reset before each
 * test. Fake timers let the retries run without real waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import { machineHasCapability } from './daemonCapabilities';
import { fetchDaemonHello } from './daemonHello';
import { MachineOfflineError } from './machineOffline';

const ask = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => {
  // Starting at 0 makes `Date.now()` the time spent in pauses.
  vi.useFakeTimers({ now: 0 });
  ask.mockReset();
  storage.setState({ daemonInfoByMachine: new Map() });
});

afterEach(() => {
  vi.useRealTimers();
});

const known = () => storage.getState().daemonInfoByMachine.get('m');

// The number 7 is dropped from the list, a text in place of the list gives an empty one, and null
// gives the defaults for both fields.
test.each([
  [
    { daemon_version: '1.2', capabilities: ['live', 7] },
    { version: '1.2', capabilities: ['live'] },
  ],
  [{ capabilities: 'live' }, { version: 'unknown', capabilities: [] }],
  [null, { version: 'unknown', capabilities: [] }],
])('the answer %j is kept for the machine', async (answer, info) => {
  ask.mockResolvedValue(answer);
  // Two simultaneous calls share one request; the later call below sends a second, because
  // finished requests are not reused.
  await Promise.all([fetchDaemonHello('m'), fetchDaemonHello('m')]);
  expect(known()).toEqual(info);
  expect(machineHasCapability('m', 'live')).toBe(info.capabilities.length > 0);
  expect(ask.mock.calls).toEqual([['m', '__rpc.hello', {}]]);
  await fetchDaemonHello('m');
  expect(ask).toHaveBeenCalledTimes(2);
});

test('a daemon that is too old for the request has no capabilities', async () => {
  ask.mockRejectedValue(new Error('Unknown  method: __rpc.hello'));
  await fetchDaemonHello('m');
  expect(known()).toEqual({ version: 'unknown', capabilities: [] });
});

// The last row uses up all retries: 250 + 500 + 1,000 + 2,000 + 4,000 + 8,000 = 15,750 ms, with
// seven requests around six pauses.
test.each([
  ['not connected', 'Error: RPC method not available', 0, 1],
  ['known to be gone', new MachineOfflineError('m', null), 0, 1],
  ['in trouble', new Error('RPC method not available yet'), 15_750, 7],
])('a machine that is %s leaves no entry', async (_case, error, waitedMs, times) => {
  ask.mockRejectedValue(error);
  const hello = fetchDaemonHello('m');
  await vi.runAllTimersAsync();
  await hello;
  expect(known()).toBeUndefined();
  expect(ask).toHaveBeenCalledTimes(times);
  expect(Date.now()).toBe(waitedMs);
});
