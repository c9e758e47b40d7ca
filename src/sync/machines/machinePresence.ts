/**
 * Decides which machines are online. The app gets their heartbeats only from the server. While it sleeps or its socket is
 * down, the last ones become outdated although the machines are still there. Presence is therefore judged by a clock that
 * stands still in such gaps.
 */
import { elapsedSince } from '@/utils/clock';
import { nowOf } from '@/utils/otherClocks';

export type PresentMachine = {
  id: string;
  active: boolean;
  /** The last heartbeat, epoch ms. */
  activeAt?: number | null;
};

export const HEARTBEAT_STALE_MS = 90_000;
/** How long a gap's end waits for a fresh machine list. */
export const PRESENCE_RESYNC_HOLD_MS = 15_000;

type PresenceClock = {
  /** When the clock stopped; null while it runs. */
  frozenAt: number | null;
  /**
   * When the gap ended; null while it lasts, and then nothing starts the clock. A machine list that was requested earlier
   * doesn't cover the gap.
   */
  resyncSince: number | null;
  isTransportDown: boolean;
};

const RUNNING_CLOCK: PresenceClock = { frozenAt: null, resyncSince: null, isTransportDown: false };

let clock = RUNNING_CLOCK;

export function presenceNow(now = Date.now()): number {
  const { frozenAt, resyncSince } = clock;
  if (frozenAt === null) return now;
  if (resyncSince === null || elapsedSince(resyncSince, now) < PRESENCE_RESYNC_HOLD_MS) return frozenAt;
  run();
  return now;
}

export function freezePresenceClock(now = Date.now()): void {
  clock = { ...clock, frozenAt: clock.frozenAt ?? now, resyncSince: null };
}

/** Ends a gap: presence stays as it was before, until a fresh machine list has arrived or 15 s have passed. */
export function holdPresenceUntilResync(now = Date.now()): void {
  if (clock.frozenAt === null) return;
  clock = { ...clock, resyncSince: clock.isTransportDown ? null : now };
}

/**
 * Starts the clock for a machine list that has arrived. A list that was requested before the gap ended must not start it: on
 * the user's return every machine would seem offline.
 */
export function thawPresenceClock(fetchStartedAt: number): void {
  if (clock.resyncSince !== null && fetchStartedAt >= clock.resyncSince) run();
}

export function setPresenceTransportConnected(connected: boolean, now = Date.now()): void {
  if (!connected) {
    clock = { ...clock, isTransportDown: true };
    freezePresenceClock(now);
  } else if (clock.isTransportDown) {
    clock = { ...clock, isTransportDown: false };
    holdPresenceUntilResync(now);
  }
}

export function resetPresenceClockForTests(): void {
  clock = RUNNING_CLOCK;
}

/** The server's clock dates the heartbeats. */
export function isMachineOnline(machine: PresentMachine, now = presenceNow()): boolean {
  return machine.active && nowOf('server', now) - (machine.activeAt ?? 0) < HEARTBEAT_STALE_MS;
}

/** This device reaches its own machine without the server. */
export function isMachineReachable(
  machine: PresentMachine,
  localMachineId: string | null | undefined,
  now = presenceNow(),
): boolean {
  return machine.id === localMachineId || isMachineOnline(machine, now);
}

/** While the connection to the server is lost, nobody knows whether another machine is online. */
export type MachinePresence = 'online' | 'unknown' | 'offline';

export function machinePresence(
  machine: PresentMachine,
  localMachineId: string | null,
  isConnectionLost: boolean,
): MachinePresence {
  if (isConnectionLost && machine.id !== localMachineId) return 'unknown';
  return isMachineReachable(machine, localMachineId) ? 'online' : 'offline';
}

/** A heartbeat that came over the socket after the server built its list is newer than the list. */
export function mergeMachinePresence<M extends PresentMachine>(fresh: M, stored: M | null | undefined): M {
  return stored && (stored.activeAt ?? 0) > (fresh.activeAt ?? 0) ? stored : fresh;
}

/** Changes exactly when the set of machines changes whose sessions can be listed. */
export function sessionFanoutKey(
  machines: Readonly<Record<string, PresentMachine>>,
  localMachineId: string | null | undefined,
): string {
  const now = presenceNow();
  return Object.values(machines)
    .filter((machine) => isMachineReachable(machine, localMachineId, now))
    .map((machine) => machine.id)
    .sort()
    .join(',');
}

function run(): void {
  clock = { ...clock, frozenAt: null, resyncSince: null };
}
