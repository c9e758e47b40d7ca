/** The personas that a machine has opened, shown while it does not answer. The home's is found without an id. */
import { z } from 'zod';
import { encodeScopedKey, mobileCacheScope } from './cacheScope';
import { createDatedStore } from './datedStore';

const SNAPSHOT_VALID_FOR_MS = 30 * 24 * 60 * 60 * 1000;

const wobbaHomeSnapshotSchema = z.object({
  savedAt: z.number(),
  wobba: z.looseObject({ id: z.string().min(1), mainThreadId: z.string().min(1) }),
});

export type WobbaHomeSnapshot = z.infer<typeof wobbaHomeSnapshotSchema>;

const store = createDatedStore({
  id: 'wobba-home-snapshot',
  schema: wobbaHomeSnapshotSchema,
  validForMs: SNAPSHOT_VALID_FOR_MS,
});

export function loadWobbaHomeSnapshot(machineId: string, wobbaId?: string): WobbaHomeSnapshot | null {
  const key = snapshotKey(machineId, wobbaId);
  return key === null ? null : store.read(key);
}

export function saveWobbaHomeSnapshot(
  machineId: string,
  wobba: { id: string; mainThreadId?: string | null },
  wobbaId?: string,
): void {
  const key = snapshotKey(machineId, wobbaId);
  const { mainThreadId } = wobba;
  if (key === null || !mainThreadId) return;
  store.write(key, { savedAt: Date.now(), wobba: { ...wobba, mainThreadId } });
}

export function forgetWobbaHomeSnapshot(machineId: string): void {
  const key = snapshotKey(machineId);
  if (key !== null) store.delete(key);
}

export function clearWobbaHomeSnapshots(): void {
  store.clear();
}

/** A remembered persona stands in for the home only while nobody knows whether the machine has personas. */
export function wobbaHomeModeWithSnapshot<Mode extends string>(
  mode: Mode,
  capability: string,
  hasSnapshot: boolean,
): { mode: Mode | 'wobba'; offline: boolean } {
  return mode === 'pending' && capability === 'unknown' && hasSnapshot
    ? { mode: 'wobba', offline: true }
    : { mode, offline: false };
}

function snapshotKey(machineId: string, wobbaId?: string): string | null {
  const scope = mobileCacheScope();
  if (scope === null || !machineId) return null;
  return encodeScopedKey(wobbaId ? [scope, machineId, wobbaId] : [scope, machineId]);
}
