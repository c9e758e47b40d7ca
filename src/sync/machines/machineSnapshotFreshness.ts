/** Remembers when the snapshot of each machine arrived, so that a fresh one isn't fetched again. */
import { elapsedSince } from '@/utils/clock';

export const MACHINE_SNAPSHOT_FRESH_MS = 30_000;

const arrivals = new Map<string, number>();

export function noteMachineSnapshot(machineId: string, now = Date.now()): void {
  arrivals.set(machineId, now);
}

export function machineSnapshotIsFresh(machineId: string, now = Date.now()): boolean {
  const arrivedAt = arrivals.get(machineId);
  return arrivedAt !== undefined && elapsedSince(arrivedAt, now) < MACHINE_SNAPSHOT_FRESH_MS;
}

export function resetMachineSnapshotFreshness(): void {
  arrivals.clear();
}
