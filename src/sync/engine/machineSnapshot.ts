/** Reads how a machine stands, in the background. */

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

/** Settles when the machine has answered or is not worth another try. */
export async function fetchMachineSnapshot(machineId: string): Promise<void> {
  if (running.has(machineId) || machineSnapshotIsFresh(machineId)) return;
  running.add(machineId);
  try {
    await askPatiently(machineId);
  } finally {
    running.delete(machineId);
  }
}

/** Asks once, for a person who waits; views that ask at the same time share the answer. */
export function refreshMachineSnapshot(machineId: string): Promise<void> {
  return refreshes.run(machineId, () => askOnce(machineId));
}

/** An answer that is another machine's would show its quotas as this one's. */
async function askOnce(machineId: string): Promise<void> {
  const snapshot = await apiSocket.machineRPC(machineId, 'get-machine-snapshot', {});
  if (!isJsonObject(snapshot) || snapshot.machineId !== machineId) throw new Error('quota owner mismatch');
  storage.getState().applyMachineSnapshot(machineId, snapshot);
}

async function askPatiently(machineId: string): Promise<void> {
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
