/*
 * Pins down how a request reaches a daemon: over local IPC, over remote RPC or the relay, or not
 * at all. The first tests feed plain facts to the decision functions. The later ones install a
 * fake host and check what is asked of it, how often, and which answers are remembered between
 * calls.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import {
  decideDaemonTransport,
  fallbackAfterLocalFailure,
  installDaemonTransportHost,
  isLocalMachineSession,
  isMachineThisComputer,
  isSessionOnThisMachine,
  type LocalProbe,
  localMachineIdForTransport,
  resetDaemonTransportState,
  resolveMachineTransport,
  resolveSessionTransport,
} from './daemonTransport';

const remote = { hasLocalDaemon: false };
const desktop = { hasLocalDaemon: true };

// Without a local daemon the purpose picks RPC or relay, and a blank target is unreachable. With
// one, a matching machine id or a positive probe confirms the local route. A different id goes
// remote, and an unknown local id still gives the local route, but unconfirmed.
test.each([
  [
    { ...remote, targetMachineId: 'm' },
    { kind: 'remote-rpc', machineId: 'm' },
  ],
  [
    { ...remote, targetMachineId: 'm', purpose: 'bytes' },
    { kind: 'remote-relay', machineId: 'm' },
  ],
  [{ ...remote, targetMachineId: ' ', purpose: 'bytes' }, { kind: 'unreachable' }],
  [
    { ...desktop, targetMachineId: ' m ', localMachineId: 'm' },
    { kind: 'local-ipc', confirmed: true, machineId: 'm' },
  ],
  [
    { ...desktop, targetMachineId: 'm', localMachineId: 'n' },
    { kind: 'remote-rpc', machineId: 'm' },
  ],
  [
    { ...desktop, targetMachineId: 'm' },
    { kind: 'local-ipc', confirmed: false, machineId: undefined },
  ],
  [
    { ...desktop, localProbe: 'present' },
    { kind: 'local-ipc', confirmed: true },
  ],
  [{ ...desktop, localProbe: 'absent' }, { kind: 'unreachable' }],
  [
    { ...desktop, localMachineId: 'n' },
    { kind: 'local-ipc', confirmed: false, machineId: 'n' },
  ],
] as const)('%j', (facts, route) => {
  // The facts are spread last, so a row can override the default purpose. The match is partial and
  // ignores further fields such as the reason.
  expect(decideDaemonTransport({ purpose: 'rpc', ...facts })).toMatchObject(route);
});

test('only a first try at the daemon is followed by the relay', () => {
  // The target is m but this machine's id is unknown, so the local route is only a try. The relay
  // can follow it if a machine is named; a blank one gives null.
  const unconfirmed = decideDaemonTransport({ purpose: 'rpc', ...desktop, targetMachineId: 'm' });
  expect(fallbackAfterLocalFailure(unconfirmed, 'bytes', ' m ')).toEqual({
    kind: 'remote-relay',
    machineId: 'm',
    reason: 'local IPC failed',
  });
  expect(fallbackAfterLocalFailure(unconfirmed, 'rpc', ' ')).toBeNull();
  const confirmed = decideDaemonTransport({ purpose: 'rpc', ...desktop, localProbe: 'present' });
  expect(fallbackAfterLocalFailure(confirmed, 'rpc', 'm')).toBeNull();
});

const host = {
  hasLocalDaemon: () => true,
  localMachineId: vi.fn<(waitMs: number) => Promise<string | null>>(),
  sessionMachineId: vi.fn<(sessionId: string) => string | null>(),
  probeLocalSession: vi.fn<(machineId: string, sessionId: string) => Promise<LocalProbe>>(),
};

// Resetting the mocks also removes queued one-time answers. The padded ' here ' makes the tests
// depend on trimming. Later tests need the host to be asked afresh, with no machine id left over
// from earlier ones.
beforeEach(() => {
  host.localMachineId.mockReset().mockResolvedValue(' here ');
  host.sessionMachineId.mockReset().mockReturnValue(null);
  host.probeLocalSession.mockReset().mockResolvedValue('present');
  installDaemonTransportHost(host);
});

test('this machine is looked up once for everybody, and waited for only the first time', async () => {
  host.localMachineId.mockRejectedValueOnce(new Error('starting')).mockResolvedValueOnce(' ');
  const lookups = [localMachineIdForTransport(), localMachineIdForTransport()];
  expect(await Promise.all(lookups)).toEqual([null, null]);
  expect(await localMachineIdForTransport()).toBeNull();
  expect(await isMachineThisComputer('here')).toBe(true);
  expect(await isMachineThisComputer('')).toBe(false);
  expect(await resolveMachineTransport('there', 'bytes')).toMatchObject({ kind: 'remote-relay' });
  // The two parallel calls share the first lookup, which fails. The blank second answer isn't kept
  // either, so a third lookup follows. That one yields 'here', which serves all later calls. Only
  // the first lookup may wait, for 5000 ms.
  expect(host.localMachineId.mock.calls).toEqual([[5000], [0], [0]]);
});

test('a lookup that outlives a reset does not affect later ones', async () => {
  let answer = (_id: string) => {};
  host.localMachineId.mockReturnValueOnce(
    new Promise((resolve) => {
      // The promise runs this function at once, so the resolver is in place before the test calls
      // it.
      answer = resolve;
    }),
  );
  const early = localMachineIdForTransport();
  resetDaemonTransportState();
  const late = localMachineIdForTransport();
  answer('before');
  // The early caller still receives its own answer, but the third call shows that 'before' didn't
  // replace 'here'.
  expect([await early, await late, await localMachineIdForTransport()]).toEqual(['before', 'here', 'here']);
});

test('the daemon is asked for a session without a machine until it has an answer', async () => {
  host.probeLocalSession.mockRejectedValueOnce(new Error('busy')).mockResolvedValueOnce('absent');
  expect(await resolveSessionTransport('s', 'rpc')).toMatchObject({ kind: 'local-ipc', confirmed: false });
  expect(await resolveSessionTransport('s', 'rpc')).toMatchObject({ kind: 'unreachable' });
  expect(await resolveSessionTransport('s', 'rpc')).toMatchObject({ kind: 'unreachable' });
  // The failed probe gave an unconfirmed local route and wasn't remembered. The answer 'absent'
  // was, so the third call asks nothing.
  expect(host.probeLocalSession.mock.calls).toEqual([
    ['here', 's'],
    ['here', 's'],
  ]);
  host.sessionMachineId.mockReturnValue('here');
  // A known machine id settles the question without a probe, even after the remembered 'absent'.
  expect(await isSessionOnThisMachine('s')).toBe(true);
  expect(host.probeLocalSession).toHaveBeenCalledTimes(2);
});

// A blank session machine counts as local, but a named one doesn't while this machine's id is
// unknown. This is stricter than the transport decision, which would try the local daemon then.
test.each([
  [' m ', 'm', true],
  ['m', 'n', false],
  ['m', null, false],
  [' ', null, true],
])('a session of machine %j is local to machine %j: %s', (sessionMachineId, localMachineId, isLocal) => {
  expect(isLocalMachineSession({ ...desktop, sessionMachineId, localMachineId })).toBe(isLocal);
  expect(isLocalMachineSession({ ...remote, sessionMachineId, localMachineId })).toBe(false);
});
