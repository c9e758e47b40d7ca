/*
 * Sends calls down both paths of `rpcCall` and checks what leaves the app and how answers and
 * failures come back. Local calls end in a mocked desktop host, which records their arguments in
 * `host.calls`; relayed ones end in a spy on `apiSocket.emitRpcCall`. Both are reset before each
 * test. The last two tests need neither: they turn a session's machine into a route, and the route
 * into a target and a scope id.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { getLocalHostInfo } from '@/sync/socket/localHost';
import { RpcError, UnansweredChange } from '@/utils/rpcError';
import { rpcCall } from './client';
import { resolveMachineRpcRoute, routeToRpcTarget, routeToScopeId } from './machineRoute';

/**
 * Hoisted because `vi.mock` is moved above the imports. The mocked functions read it at each call,
 * so a test can change the host midway.
 */
const host = vi.hoisted(() => ({ isThere: true, calls: [] as unknown[], refusal: '' }));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.isThere,
  invokeDesktopHost: async (command: string, args: unknown) => {
    // Answered before anything is recorded, so the question for this machine's id doesn't show up
    // in `host.calls`.
    if (command === 'norvo_host_ipc_info') return { machineId: 'here' };
    host.calls.push(args);
    // Thrown as a bare string, not as an `Error`.
    if (host.refusal) throw host.refusal;
    return '[1]';
  },
}));

const emit = vi.spyOn(apiSocket, 'emitRpcCall');
const answer = (result: unknown) => ({ ok: true, result, lastActiveAt: null });

beforeEach(() => {
  emit.mockReset();
  host.isThere = true;
  host.calls = [];
  host.refusal = '';
});

test('a call to the daemon beside the app names this machine, unless it is about the whole device', async () => {
  expect(await rpcCall('card-list', { a: 1 })).toBe('[1]');
  await rpcCall('disk-cleanup-run', {});
  // The prefix already names this machine, so the scope id is null, as it is for the disk
  // operation above.
  await rpcCall('here:card-list', {});
  expect(host.calls).toEqual([
    { method: 'card-list', scopeId: 'here', params: { a: 1 } },
    { method: 'disk-cleanup-run', scopeId: null, params: {} },
    { method: 'here:card-list', scopeId: null, params: {} },
  ]);
  // The id found by the calls above must not outlast the host.
  host.isThere = false;
  expect(await getLocalHostInfo()).toBeNull();
  await expect(rpcCall('card-list', {})).rejects.toThrow(
    'Local RPC unavailable: machine identity not yet known',
  );
});

test('a refusal of the daemon beside the app is one, whatever its text mentions', async () => {
  // The words "timed out" must not turn the refusal into a timeout.
  host.refusal = 'npm test timed out';
  await expect(rpcCall('card-list', {})).rejects.toMatchObject({ kind: 'refused', message: host.refusal });
});

// Text that holds a JSON array or object is parsed, while broken JSON and a bare number stay text.
// The content of a plaintext envelope is parsed even when it is a number; an encrypted one comes
// back untouched.
test.each([
  [' [1]', [1]],
  ['{half', '{half'],
  ['7', '7'],
  [{ t: 'plaintext', c: '7' }, 7],
  [
    { t: 'encrypted', c: 'x' },
    { t: 'encrypted', c: 'x' },
  ],
])('a machine answers %j', async (result, read) => {
  emit.mockResolvedValue(answer(result));
  expect(await rpcCall('m:list', { a: 1 }, { machineId: 'm' })).toEqual(read);
  // The method already has the machine's prefix and must not get a second one.
  expect(emit.mock.calls).toEqual([[{ method: 'm:list', params: { a: 1 } }]]);
});

test('a relayed call fails with the relay’s error, or when its time is over; a change may have been made', async () => {
  // Without an error text from the relay, the message names the method.
  emit.mockResolvedValueOnce({ ...answer(null), ok: false });
  await expect(rpcCall('list', {}, { machineId: 'm' })).rejects.toThrow('RPC call failed: list');
  emit.mockResolvedValueOnce({ ...answer(null), ok: false, code: 'machine-offline', error: 'Asleep' });
  await expect(rpcCall('list', {}, { machineId: 'm' })).rejects.toMatchObject({ kind: 'machine-offline' });

  vi.useFakeTimers();
  emit.mockReturnValueOnce(new Promise(() => {}));
  // The expectation is attached before the clock moves; otherwise the rejection would at first
  // have no handler. The relay never answers here, so only the 30-second limit can end the call.
  const late = expect(rpcCall('card-list', {}, { machineId: 'm' })).rejects.toEqual(
    new RpcError('timeout', 'RPC call timed out: card-list'),
  );
  await vi.advanceTimersByTimeAsync(30_000);
  await late;
  vi.useRealTimers();

  // The answer to a change is lost, so the caller must learn that it may have been made. The
  // timeout of `card-list` above kept its own error.
  emit.mockRejectedValueOnce(new RpcError('disconnected', 'transport close'));
  await expect(rpcCall('disk-cleanup-run', {}, { machineId: 'm' })).rejects.toBeInstanceOf(UnansweredChange);
});

// In the last row the route is unreachable and still gives the target `local`, so the target alone
// doesn't tell whether a machine can be reached.
test.each([
  ['this computer', true, 'here', 'local', 'here'],
  ['another machine', true, 'there', { machineId: 'there' }, 'there'],
  ['no machine, beside a daemon', true, null, 'local', 'here'],
  ['no machine, without a daemon', false, null, 'local', 'here'],
])('a session on %s has its target', (_case, hasLocalDaemon, sessionMachineId, target, scopeId) => {
  const route = resolveMachineRpcRoute({ hasLocalDaemon, sessionMachineId, localMachineId: ' here ' });
  expect(route.kind === 'unreachable').toBe(!hasLocalDaemon);
  expect(routeToRpcTarget(route)).toEqual(target);
  expect(routeToScopeId(route, ' here ')).toBe(scopeId);
});

test('a local call can not be addressed before the id of this machine is known', () => {
  // A blank id is trimmed to nothing and counts as unknown.
  expect(() => routeToScopeId({ kind: 'local' }, ' ')).toThrow('not ready yet');
});
