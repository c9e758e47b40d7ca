/**
 * Decides how a call reaches a machine or a session: through the daemon beside the app, or through the server's relay.
 * `decideDaemonTransport` is the decision itself; the rest finds out which machine this device is and which one has the
 * session.
 */
import { rpcErrorKind } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';

/** How long the first lookup of this device's own machine waits for a daemon that is still starting. */
export const LOCAL_HOST_STARTUP_WAIT_MS = 5_000;

/** A call of an operation, or a stream of a file's bytes. */
export type TransportPurpose = 'rpc' | 'bytes';

/** Whether the local daemon has a session. */
export type LocalProbe = 'present' | 'absent' | 'unknown';

export type DaemonTransportRoute =
  /** `confirmed`: the daemon is known to have the target. Otherwise it is only tried first. */
  | { kind: 'local-ipc'; confirmed: boolean; machineId?: string; reason: string }
  | { kind: 'remote-rpc' | 'remote-relay'; machineId: string; reason: string }
  | { kind: 'unreachable'; reason: string };

export type DaemonTransportHost = {
  hasLocalDaemon(): boolean;
  localMachineId(waitMs: number): Promise<string | null>;
  sessionMachineId(sessionId: string): string | null | Promise<string | null>;
  probeLocalSession(localMachineId: string, sessionId: string): Promise<LocalProbe>;
};

type MachineId = string | null | undefined;

export function decideDaemonTransport({
  purpose,
  hasLocalDaemon,
  targetMachineId,
  localMachineId,
  localProbe,
}: {
  purpose: TransportPurpose;
  hasLocalDaemon: boolean;
  targetMachineId?: MachineId;
  localMachineId?: MachineId;
  localProbe?: LocalProbe;
}): DaemonTransportRoute {
  const target = targetMachineId?.trim();
  const local = localMachineId?.trim() || undefined;
  const here = (confirmed: boolean, reason: string): DaemonTransportRoute => ({
    kind: 'local-ipc',
    confirmed,
    machineId: local,
    reason,
  });

  if (!hasLocalDaemon) {
    return target
      ? remoteRoute(purpose, target, 'no local daemon on this device')
      : { kind: 'unreachable', reason: 'no local daemon and session has no machine' };
  }
  if (target) {
    if (!local) {
      return here(false, `local machine id unavailable; trying local IPC before relaying to ${target}`);
    }
    return target === local
      ? here(true, 'session machine is this computer')
      : remoteRoute(purpose, target, `session machine ${target} is not this computer (${local})`);
  }
  switch (localProbe) {
    case 'present':
      return here(true, 'local daemon owns the session (probe)');
    case 'absent':
      return { kind: 'unreachable', reason: 'session has no machine and the local daemon does not own it' };
    default:
      return here(false, 'session has no machine yet; local daemon is the only reachable one');
  }
}

/** True if the session's files and daemon are on this device. A session without a machine can't begin anywhere else. */
export function isLocalMachineSession({
  hasLocalDaemon,
  sessionMachineId,
  localMachineId,
}: {
  hasLocalDaemon: boolean;
  sessionMachineId: MachineId;
  localMachineId: MachineId;
}): boolean {
  const route = decideDaemonTransport({
    purpose: 'rpc',
    hasLocalDaemon,
    targetMachineId: sessionMachineId,
    localMachineId,
  });
  return sessionMachineId?.trim() ? isConfirmedLocal(route) : route.kind === 'local-ipc';
}

export function isConfirmedLocal(route: DaemonTransportRoute): boolean {
  return route.kind === 'local-ipc' && route.confirmed;
}

/** The route for a call that the local daemon has failed; null if the relay can't help. */
export function fallbackAfterLocalFailure(
  route: DaemonTransportRoute,
  purpose: TransportPurpose,
  targetMachineId: MachineId,
): DaemonTransportRoute | null {
  const target = targetMachineId?.trim();
  if (route.kind !== 'local-ipc' || route.confirmed || !target) return null;
  return remoteRoute(purpose, target, 'local IPC failed');
}

let host: DaemonTransportHost | null = null;
let known = nothingKnown();

/** Discards what was found out through an earlier host. */
export function installDaemonTransportHost(installed: DaemonTransportHost): void {
  host = installed;
  resetDaemonTransportState();
}

export function resetDaemonTransportState(): void {
  known = nothingKnown();
}

/** This device as a machine; null without a daemon, or while the daemon doesn't answer. */
export async function localMachineIdForTransport(): Promise<string | null> {
  if (!host?.hasLocalDaemon()) return null;
  // A lookup that outlives a reset writes into what was known before it.
  const state = known;
  if (state.localMachineId) return state.localMachineId;
  state.lookup ??= lookUpLocalMachineId(host, state);
  return state.lookup;
}

export async function resolveSessionTransport(
  sessionId: string,
  purpose: TransportPurpose,
): Promise<DaemonTransportRoute> {
  if (!host) return decideDaemonTransport({ purpose, hasLocalDaemon: false });
  const currentHost = host;
  const targetMachineId = await settled(() => currentHost.sessionMachineId(sessionId), null);
  if (!currentHost.hasLocalDaemon()) {
    return decideDaemonTransport({ purpose, hasLocalDaemon: false, targetMachineId });
  }
  const localMachineId = await localMachineIdForTransport();
  const localProbe =
    localMachineId && !targetMachineId?.trim()
      ? await probeLocalSession(currentHost, localMachineId, sessionId)
      : undefined;
  return decideDaemonTransport({
    purpose,
    hasLocalDaemon: true,
    targetMachineId,
    localMachineId,
    localProbe,
  });
}

export async function resolveMachineTransport(
  targetMachineId: MachineId,
  purpose: TransportPurpose = 'rpc',
): Promise<DaemonTransportRoute> {
  return decideDaemonTransport({
    purpose,
    hasLocalDaemon: host?.hasLocalDaemon() ?? false,
    targetMachineId,
    localMachineId: await localMachineIdForTransport(),
  });
}

export async function isMachineThisComputer(machineId: MachineId): Promise<boolean> {
  return Boolean(machineId) && isConfirmedLocal(await resolveMachineTransport(machineId));
}

export async function isSessionOnThisMachine(sessionId: string): Promise<boolean> {
  return isConfirmedLocal(await resolveSessionTransport(sessionId, 'bytes'));
}

/** Logs, for developers, why a call left this computer. Only the kind of a failure: its text may quote a typed password. */
export function logTransportFallback(
  context: string,
  kind: DaemonTransportRoute['kind'],
  reason: string,
  error?: unknown,
): void {
  const failure = error === undefined ? '' : `: ${rpcErrorKind(error) ?? 'failed'}`;
  frontendLog(`[transport] ${context} goes on by ${kind} (${reason})${failure}`, 'debug');
}

type Known = {
  localMachineId: string | null;
  lookup: Promise<string | null> | null;
  /** An earlier lookup found no machine: later ones don't wait for it. */
  cameBackEmpty: boolean;
  probes: Map<string, LocalProbe>;
};

function nothingKnown(): Known {
  return { localMachineId: null, lookup: null, cameBackEmpty: false, probes: new Map() };
}

async function lookUpLocalMachineId(currentHost: DaemonTransportHost, state: Known): Promise<string | null> {
  const waitMs = state.cameBackEmpty ? 0 : LOCAL_HOST_STARTUP_WAIT_MS;
  const id = (await settled(() => currentHost.localMachineId(waitMs), null))?.trim() || null;
  state.localMachineId = id;
  state.cameBackEmpty ||= id === null;
  state.lookup = null;
  return id;
}

async function probeLocalSession(
  currentHost: DaemonTransportHost,
  localMachineId: string,
  sessionId: string,
): Promise<LocalProbe> {
  const { probes } = known;
  const cached = probes.get(sessionId);
  if (cached) return cached;
  const probe = await settled(() => currentHost.probeLocalSession(localMachineId, sessionId), 'unknown');
  if (probe !== 'unknown') probes.set(sessionId, probe);
  return probe;
}

function remoteRoute(purpose: TransportPurpose, machineId: string, reason: string): DaemonTransportRoute {
  return { kind: purpose === 'bytes' ? 'remote-relay' : 'remote-rpc', machineId, reason };
}

/** A decision never fails: what can't be found out counts as unknown. */
async function settled<T>(find: () => T | Promise<T>, otherwise: T): Promise<T> {
  try {
    return await find();
  } catch {
    return otherwise;
  }
}
