import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { log } from '@/utils/debugLog';
import { isUnansweredChange, refusalError } from '@/utils/rpcError';
import { installDaemonTransportHost } from '../daemonTransport';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { MachineOfflineError } from './machineOffline';
import { missingMethods } from './missingMethods';
import { type CallSocket, callMachine, callSession } from './relayedCalls';
import type { RpcAcknowledgement, RpcCallRecord } from './rpcAnswers';
import { sessionWakeGate } from './sessionWakeGate';
import { transportHost } from './transportHost';

type LocalCall = { method: string; scopeId: string | null; params: unknown };

const host = vi.hoisted(() => ({ answer: null as ((call: LocalCall) => unknown) | null }));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.answer !== null,
  invokeDesktopHost: async (command: string, args: LocalCall) => {
    if (command === 'norvo_host_ipc_info') return { machineId: 'here' };
    return command === 'norvo_host_ipc' ? host.answer?.(args) : null;
  },
}));

const NOT_AVAILABLE = { ok: false, error: 'RPC method not available' };

/** The relay's answers, one for each call; the last one is repeated. */
let answers: Partial<RpcAcknowledgement>[];
let relayed: { call: RpcCallRecord; timeoutMs?: number; at: number }[];
let isServerUsable: boolean;
let identity: number;
let connection: object | null;

const socket: CallSocket = {
  canUseServerConnection: () => isServerUsable,
  waitForSocketConnected: async () => {},
  captureIdentityGuard: () => {
    const captured = identity;
    return () => {
      if (identity !== captured) throw new Error('Submission identity changed');
    };
  },
  captureConnection: () => {
    const captured = connection;
    return () => connection === captured;
  },
  emitRpcCall: async (call, timeoutMs) => {
    relayed.push({ call, timeoutMs, at: Date.now() });
    const answer = (answers.length > 1 ? answers.shift() : answers[0]) ?? {};
    return { ok: true, result: undefined, lastActiveAt: null, ...answer };
  },
};

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  answers = [{ result: 'done' }];
  relayed = [];
  isServerUsable = true;
  identity = 1;
  connection = {};
  host.answer = null;
  installDaemonTransportHost(transportHost);
  missingMethods.clear();
  sessionWakeGate.clear();
  storage.setState(storage.getInitialState(), true);
});

afterEach(() => {
  vi.useRealTimers();
});

/** Those given as online have just sent a heartbeat. */
function knowMachines(machines: Record<string, 'online' | 'offline'>): void {
  storage.getState().applyMachines(
    Object.entries(machines).map(([id, presence]) => ({
      id,
      seq: 1,
      createdAt: 1,
      updatedAt: 1,
      active: presence === 'online',
      activeAt: Date.now(),
      metadata: null,
      metadataVersion: 1,
      hostState: null,
      hostStateVersion: 1,
    })),
  );
}

function knowSession(id: string, machineId?: string): void {
  storage.getState().applySessions([sessionRow({ id, metadata: { path: '/', host: 'desk', machineId } })]);
}

/** Settles the call with the clock running as far as it needs. */
async function settle(call: Promise<unknown>): Promise<unknown> {
  const settled = call.catch((error: unknown) => error);
  await vi.runAllTimersAsync();
  return settled;
}

test('a machine that is not connected yet is tried again after growing pauses', async () => {
  answers = [NOT_AVAILABLE];
  const failure = await settle(callMachine(socket, 'm', 'list-sessions', {}));
  expect(failure).toEqual(refusalError('RPC method not available'));
  const pauses = relayed.slice(1).map(({ at }, index) => at - (relayed[index]?.at ?? 0));
  expect(pauses).toEqual([500, 1000, 1500, 2000, 2500, 2500, 2500, 2500, 2500]);

  relayed = [];
  answers = [NOT_AVAILABLE, { error: 'Target socket disconnected', ok: false }, { result: ' {"a":1}' }];
  expect(await settle(callMachine(socket, 'm', 'list-sessions', {}))).toEqual({ a: 1 });
  expect(new Set(relayed.map(({ call }) => JSON.stringify(call.params))).size).toBe(3);
});

test('slow attempts end with the time budget', async () => {
  const slow: CallSocket = {
    ...socket,
    emitRpcCall: async (call) => {
      await new Promise((resolve) => setTimeout(resolve, 12_000));
      return socket.emitRpcCall(call);
    },
  };
  answers = [NOT_AVAILABLE];
  expect(await settle(callMachine(slow, 'm', 'x', {}))).toEqual(refusalError('RPC method not available'));
  expect(relayed.map(({ at }) => at - 1_000_000)).toEqual([12_000, 24_500, 37_500]);
});

test.each([
  ['a refusal of the machine', { ok: false, message: 'Not today' }, refusalError('Not today')],
  ['a refusal without a text', { ok: false }, refusalError('RPC call failed: m:x')],
  [
    'a machine that the server knows to be gone',
    { ok: false, code: 'machine-offline', lastActiveAt: 7 },
    new MachineOfflineError('m', 7),
  ],
])('%s is final', async (_case, answer, failure) => {
  answers = [answer];
  expect(await settle(callMachine(socket, 'm', 'x', {}))).toEqual(failure);
  expect(relayed).toHaveLength(1);
});

test('a machine that is known to be offline gets one attempt', async () => {
  knowMachines({ m: 'offline' });
  answers = [NOT_AVAILABLE];
  await settle(callMachine(socket, 'm', 'x', {}));
  expect(relayed).toHaveLength(1);
});

test('an operation that the daemon lacks is not requested again at once', async () => {
  answers = [{ ok: false, error: 'Unknown method: x' }, { result: 'updated' }];
  const first = await settle(callMachine(socket, 'm', 'x', {}));
  expect(await settle(callMachine(socket, 'm', 'x', {}))).toBe(first);
  expect(relayed).toHaveLength(1);
  vi.advanceTimersByTime(10_000);
  expect(await settle(callMachine(socket, 'm', 'x', {}))).toBe('updated');
});

test('the relay learns what to leave out of the answer, and gets the time that the operation takes', async () => {
  const where = { path: 'tasks', key: 'id', values: ['a'] };
  await callMachine(socket, 'm', 'list', { 'x-norvo-action-id': 'mine' }, { omit: ['a[].b'], where });
  await callMachine(socket, 'm', 'install-host-plugin-from-artifacts', {}, { omit: [] });
  expect(relayed[0]).toMatchObject({
    call: {
      method: 'm:list',
      params: { 'x-norvo-action-id': 'mine' },
      targetMachineId: 'm',
      omit: ['a[].b'],
      where,
    },
    timeoutMs: 30_000,
  });
  expect(relayed[1]?.call).not.toHaveProperty('omit');
  expect(relayed[1]?.timeoutMs).toBe(300_000);
});

test('moving sessions between machines is refused before anything is sent', async () => {
  await expect(callMachine(socket, 'm', 'm:export-session', {})).rejects.toThrow('迁移功能暂时停用');
  expect(relayed).toEqual([]);
});

test('another account gets neither an answer nor a further attempt', async () => {
  host.answer = () => {
    identity += 1;
    return 'for the earlier account';
  };
  await expect(callMachine(socket, 'here', 'x', {})).rejects.toThrow('Submission identity changed');

  host.answer = null;
  answers = [NOT_AVAILABLE];
  const call = callMachine(socket, 'm', 'x', {});
  const settled = expect(call).rejects.toThrow('Submission identity changed');
  await vi.advanceTimersByTimeAsync(100);
  identity += 1;
  await vi.runAllTimersAsync();
  await settled;
  expect(relayed).toHaveLength(1);
});

test('without a server a machine call gets the daemon’s answer, a default or an error', async () => {
  isServerUsable = false;
  expect(await callMachine(socket, 'm', 'list-agents', {})).toEqual({ agents: [] });
  expect(await callMachine(socket, 'm', 'list_available_vendors', {})).toHaveLength(3);
  await expect(callMachine(socket, 'm', 'x', {})).rejects.toThrow('Server unavailable');
  await expect(callSession(socket, 's', 'x', {})).rejects.toThrow('Server unavailable');

  host.answer = ({ method }) => (method === 'x' ? { from: 'daemon' } : Promise.reject('broken'));
  expect(await callMachine(socket, 'here', 'x', {})).toEqual({ from: 'daemon' });
  await expect(callMachine(socket, 'here', 'y', {})).rejects.toThrow('Local RPC failed: broken');
});

test.each([
  ['a lost connection', 'Target socket disconnected'],
  ['a relay that waited in vain', 'RPC handler timed out'],
])('after %s only what does no harm is sent again', async (_case, error) => {
  const lost = { ok: false, error };
  const callEach = async (call: () => Promise<unknown>) => {
    answers = [lost, { result: 'done' }];
    relayed = [];
    const outcome = await settle(call());
    return [relayed.length, isUnansweredChange(outcome)];
  };
  expect(await callEach(() => callMachine(socket, 'm', 'create-scheduled-task', {}))).toEqual([1, true]);
  expect(await callEach(() => callSession(socket, 's', 'compact', {}))).toEqual([1, true]);
  expect(await callEach(() => callMachine(socket, 'm', 'plugin-rpc', { method: 'send' }))).toEqual([1, true]);
  expect(await callEach(() => callMachine(socket, 'm', 'list-sessions', {}))).toEqual([
    error === 'Target socket disconnected' ? 2 : 1,
    false,
  ]);

  // Nothing can have run before the machine was reached.
  answers = [NOT_AVAILABLE, { result: 'done' }];
  expect(await settle(callMachine(socket, 'm', 'create-scheduled-task', {}))).toBe('done');
  // But a machine that was reached may say the same of another one.
  answers = [{ ok: false, error: `The agent refused: ${NOT_AVAILABLE.error}` }, { result: 'twice' }];
  expect(await settle(callMachine(socket, 'm', 'a2a-call', {}))).toBeInstanceOf(Error);
});

test.each([
  ['read', 'list-sessions', new Error('busy'), 'done'],
  ['change that never reached it', 'create-thread', 'daemon is not running', 'done'],
  ['change that it refused', 'create-thread', new Error('busy'), refusalError('busy')],
  [
    'change that refused because something else is gone',
    'create-thread',
    'GitHub is not connected',
    refusalError('Local RPC failed: GitHub is not connected'),
  ],
])(
  'when the daemon beside the app fails a %s, the relay is asked only if nothing has run',
  async (...given) => {
    const [, method, failure, outcome] = given;
    host.answer = () => Promise.reject(failure);
    expect(await settle(callMachine(socket, 'here', method, {}))).toEqual(outcome);
    expect(relayed).toHaveLength(outcome === 'done' ? 1 : 0);
  },
);

test.each([
  ['its own refusal', new Error('disk damaged'), refusalError('disk damaged'), 1],
  [
    'that of the relay if its daemon is away',
    'daemon is not running',
    new MachineOfflineError('here', null),
    10,
  ],
])('a read for which the relay can’t reach this computer ends with %s', async (...given) => {
  const [, failure, outcome, tries] = given;
  host.answer = () => Promise.reject(failure);
  answers = [{ ok: false, code: 'machine-offline' }];
  expect(await settle(callMachine(socket, 'here', 'list-sessions', {}))).toEqual(outcome);
  answers = [NOT_AVAILABLE];
  relayed = [];
  await settle(callMachine(socket, 'here', 'list-sessions', {}));
  expect(relayed).toHaveLength(tries);
});

test('a change that the daemon beside the app leaves unanswered ends there', async () => {
  host.answer = () => Promise.reject('RPC request timed out after 30s');
  knowSession('s', 'here');
  expect(isUnansweredChange(await settle(callMachine(socket, 'here', 'create-thread', {})))).toBe(true);
  expect(isUnansweredChange(await settle(callSession(socket, 's', 'compact', {})))).toBe(true);
  expect(relayed).toEqual([]);
});

test('a sleeping session is woken once, and its call stays on this computer', async () => {
  knowSession('s', 'here');
  const calls: string[] = [];
  let handlers = 0;
  host.answer = ({ method, scopeId }) => {
    calls.push(`${scopeId}:${method}`);
    if (method === 'reconnect-session') handlers = 1;
    else if (handlers-- <= 0) throw new Error('Unknown method');
    return method;
  };
  expect(await callSession(socket, 's', 'abort', {})).toBe('abort');
  expect(calls).toEqual(['s:abort', 'here:reconnect-session', 's:abort']);

  await expect(callSession(socket, 's', 'abort', {})).rejects.toThrow('Unknown method');
  expect(calls.slice(3)).toEqual(['s:abort', 's:abort']);
  expect(relayed).toEqual([]);
});

test.each([
  ['its machine while that is there', { m: 'online', other: 'online' }, 'm'],
  ['its machine when nobody else is there', { m: 'offline', other: 'offline' }, 'm'],
  ['another machine that is there', { m: 'offline', other: 'online', chosen: 'offline' }, 'other'],
  ['the chosen machine first', { m: 'offline', other: 'online', chosen: 'online' }, 'chosen'],
] as const)('a session is relayed to %s', async (_case, machines, target) => {
  knowMachines(machines);
  knowSession('s', 'm');
  storage.getState().applyLocalSettings({ selectedMachineIdFilter: 'chosen' });
  answers = [NOT_AVAILABLE];
  await expect(callSession(socket, 's', 'x', {})).rejects.toThrow('RPC method not available');
  expect(relayed.map(({ call }) => [call.method, call.targetMachineId])).toEqual([['s:x', target]]);
});

test('a session on this computer is reached whatever the server thinks of the computer', async () => {
  knowMachines({ here: 'offline', other: 'online' });
  knowSession('s', 'here');
  host.answer = ({ scopeId }) => scopeId;
  expect(await callSession(socket, 's', 'x', {})).toBe('s');
  expect(relayed).toEqual([]);
});

test("a session's id may name its machine", async () => {
  await callSession(socket, 'norvo-1:s', 'x', {});
  expect(relayed[0]?.call).toMatchObject({ method: 's:x', targetMachineId: 'norvo-1' });
});

test('a session call ends with its connection, and when its caller gives it up', async () => {
  const waiting: CallSocket = {
    ...socket,
    waitForSocketConnected: async () => {
      connection = {};
    },
  };
  await expect(callSession(waiting, 's', 'x', {})).rejects.toThrow(
    'Session RPC identity retired before dispatch',
  );
  knowSession('local', 'here');
  host.answer = () => {
    connection = {};
  };
  expect(isUnansweredChange(await settle(callSession(socket, 'local', 'compact', {})))).toBe(true);
  host.answer = null;
  let checks = 0;
  const check = () => {
    checks += 1;
    if (checks > 1) throw new Error('given up');
  };
  await expect(callSession(socket, 's', 'x', {}, check)).rejects.toThrow('given up');
  expect(relayed).toEqual([]);
});

test('a refusal of this computer is logged without its words, which may quote a typed key', async () => {
  log.clear();
  host.answer = () => Promise.reject('The provider refused tp-4711-larkspur');
  await settle(callMachine(socket, 'here', 'discover-models', { apiKey: 'tp-4711-larkspur' }));
  expect(log.getLogs()).toEqual([expect.stringMatching(/machineRPC here:discover-models .*: refused$/)]);
});
