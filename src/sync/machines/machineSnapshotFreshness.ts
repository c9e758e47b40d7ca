/** When asking a machine is no use: its snapshot has just come, or its daemon is not connected. */
import { errorText } from '@/utils/errorText';

export const MACHINE_SNAPSHOT_FRESH_MS = 30_000;

const arrivals = new Map<string, number>();

export function noteMachineSnapshot(machineId: string, now = Date.now()): void {
  arrivals.set(machineId, now);
}

export function machineSnapshotIsFresh(machineId: string, now = Date.now()): boolean {
  const arrivedAt = arrivals.get(machineId);
  return arrivedAt !== undefined && now - arrivedAt < MACHINE_SNAPSHOT_FRESH_MS;
}

export function resetMachineSnapshotFreshness(): void {
  arrivals.clear();
}

/** The relay's answer for a machine whose daemon is not connected: no failure to count, and no reason to go on. */
export function isMachineNotConnectedError(error: unknown): boolean {
  return /^(?:Error: )?RPC method not available$/.test(errorText(error).trim());
}
