/** Decides what a change of a machine's presence means for its sessions, and which relayed events are applied. */
import { isSessionActive } from '../session/sessionPresentation';
import type { Session } from '../store/types';

export type MachinePresenceSessionEffect =
  | { kind: 'none' }
  | { kind: 'mark-offline'; sessions: Session[] }
  /** The machine was away: what its sessions did meanwhile is unknown. */
  | { kind: 'refetch-snapshot' };

export function machinePresenceSessionEffect(
  sessions: Iterable<Session>,
  machineId: string,
  active: boolean,
  { localMachineId, wasActive }: { localMachineId?: string | null; wasActive?: boolean } = {},
): MachinePresenceSessionEffect {
  // This device reaches its own machine without the server.
  if (machineId === localMachineId) return { kind: 'none' };
  if (active) return { kind: wasActive === false ? 'refetch-snapshot' : 'none' };
  const connected = [...sessions].filter(
    (session) => session.metadata?.machineId === machineId && isSessionActive(session),
  );
  if (connected.length === 0) return { kind: 'none' };
  return {
    kind: 'mark-offline',
    sessions: connected.map((session) => ({ ...session, connected: false })),
  };
}

export type LiveStreamEchoVerdict =
  | 'accept-no-native-path'
  | 'accept-unknown-source'
  | 'accept-remote-source'
  | 'drop-relay-loopback'
  | 'drop-local-echo'
  | 'drop-unresolved-identity';

export type RelayedNotice = {
  /** The app runs in the desktop host shell, where this computer's daemon sends its events directly. */
  isTauri: boolean;
  sourceMachineId?: string | null;
  localMachineId?: string | null;
  /** The server sent back what this client had relayed. */
  relayLoopback?: boolean;
};

/** Detects relayed events that the app also receives from the daemon directly. */
export function classifyLiveStreamEcho(notice: RelayedNotice): LiveStreamEchoVerdict {
  const { isTauri, sourceMachineId, localMachineId, relayLoopback } = notice;
  if (!isTauri) return 'accept-no-native-path';
  if (relayLoopback) return 'drop-relay-loopback';
  if (!sourceMachineId) return 'accept-unknown-source';
  if (!localMachineId) return 'drop-unresolved-identity';
  return sourceMachineId === localMachineId ? 'drop-local-echo' : 'accept-remote-source';
}

export function shouldApplyRelayedDaemonNotification(notice: RelayedNotice): boolean {
  return !classifyLiveStreamEcho(notice).startsWith('drop-');
}
