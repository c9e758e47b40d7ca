/** Fetches the snapshots of machines: their disks, balance, quotas and more. */

import { errorText } from '@/utils/errorText';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { isJsonObject } from '@/utils/json';
import { pause } from '@/utils/pause';
import { isMachineAwayError } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import { apiSocket } from '../apiSocket';
import { machineSnapshotIsFresh } from '../machines/machineSnapshotFreshness';
import { storage } from '../store/storage';

const PAUSES_MS: readonly number[] = [0, 500, 1_500, 4_000];

const running = new Set<string>();
const refreshes = new InflightDedupe<void>();

/** Retries in the background. Settles when the machine has answered, is away or has failed too often. */
export async function fetchMachineSnapshot(machineId: string): Promise<void> {
  if (running.has(machineId) || machineSnapshotIsFresh(machineId)) return;
  running.add(machineId);
  try {
    await fetchWithRetries(machineId);
  } finally {
    running.delete(machineId);
  }
}

/** Tries once, for a user who waits. Simultaneous calls share the answer. */
export function refreshMachineSnapshot(machineId: string): Promise<void> {
  return refreshes.run(machineId, () => fetchOnce(machineId));
}

/** The answer of another machine would show its quotas as this one's. */
async function fetchOnce(machineId: string): Promise<void> {
  const snapshot = await apiSocket.machineRPC(machineId, 'get-machine-snapshot', {});
  if (!isJsonObject(snapshot) || snapshot.machineId !== machineId) throw new Error('quota owner mismatch');
  storage.getState().applyMachineSnapshot(machineId, snapshot);
}

async function fetchWithRetries(machineId: string): Promise<void> {
  let failure: unknown = 'no snapshot';
  for (const pauseMs of PAUSES_MS) {
    if (pauseMs > 0) await pause(pauseMs);
    try {
      const snapshot = await apiSocket.machineRPC(machineId, 'get-machine-snapshot', {});
      if (isJsonObject(snapshot)) return storage.getState().applyMachineSnapshot(machineId, snapshot);
    } catch (error) {
      if (isMachineAwayError(error)) return;
      failure = error;
    }
  }
  frontendLog(
    `get-machine-snapshot ${machineId.slice(0, 12)} failed after ${PAUSES_MS.length} attempts: ${errorText(failure)}`,
    'warn',
  );
}
