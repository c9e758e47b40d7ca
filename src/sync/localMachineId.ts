/** Which machine this device is, as the store keeps it for the screens. */
import { getLocalHostInfo } from './socket/localHost';
import { storage } from './store/storage';

const DEFAULT_WAIT_MS = 2_500;

let lookup: Promise<string | null> | null = null;

/** Null without a daemon beside the app, or while it doesn't answer. */
export async function ensureLocalMachineId({
  waitMs = DEFAULT_WAIT_MS,
}: {
  waitMs?: number;
} = {}): Promise<string | null> {
  const known = getLocalMachineIdSync();
  if (known) return known;
  lookup ??= lookUp(waitMs).finally(() => {
    lookup = null;
  });
  return lookup;
}

export function getLocalMachineIdSync(): string | null {
  return storage.getState().localMachineId;
}

async function lookUp(waitMs: number): Promise<string | null> {
  const machineId = (await getLocalHostInfo({ waitMs }))?.machineId || null;
  if (machineId) storage.getState().setLocalMachineId(machineId);
  return machineId;
}
