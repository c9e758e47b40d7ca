/** The personas of each machine, shown until it answers: the one that its home opened last, and the list of all. */
import { z } from 'zod';
import { encodeScopedKey, mobileCacheScope } from './cacheScope';
import { createDatedStore } from './datedStore';

const SNAPSHOT_VALID_FOR_MS = 30 * 24 * 60 * 60 * 1000;

const wobbaHomeSnapshotSchema = z.object({
  savedAt: z.number(),
  wobba: z.looseObject({ id: z.string().min(1), mainThreadId: z.string().min(1) }),
});

export type WobbaHomeSnapshot = z.infer<typeof wobbaHomeSnapshotSchema>;

const wobbaListSchema = z.object({ savedAt: z.number(), wobbas: z.array(z.unknown()) });

const place = { id: 'wobba-home-snapshot', validForMs: SNAPSHOT_VALID_FOR_MS };
const store = createDatedStore({ ...place, schema: wobbaHomeSnapshotSchema });
const lists = createDatedStore({ ...place, schema: wobbaListSchema });

export function loadWobbaHomeSnapshot(machineId: string): WobbaHomeSnapshot | null {
  const key = snapshotKey(machineId);
  return key === null ? null : store.read(key);
}

export function saveWobbaHomeSnapshot(
  machineId: string,
  wobba: { id: string; mainThreadId?: string | null },
): void {
  const key = snapshotKey(machineId);
  const { mainThreadId } = wobba;
  if (key === null || !mainThreadId) return;
  store.write(key, { savedAt: Date.now(), wobba: { ...wobba, mainThreadId } });
}

/** Its list, too. */
export function forgetWobbaHomeSnapshot(machineId: string): void {
  for (const key of [snapshotKey(machineId), snapshotKey(machineId, 'list')]) {
    if (key !== null) store.delete(key);
  }
}

/** Where no list was ever told, the home's persona may still be known. */
export function loadWobbaList(machineId: string): readonly unknown[] {
  const key = snapshotKey(machineId, 'list');
  const list = key === null ? null : lists.read(key);
  const home = loadWobbaHomeSnapshot(machineId);
  return list?.wobbas ?? (home ? [home.wobba] : []);
}

export function saveWobbaList(machineId: string, wobbas: readonly { id: string }[]): void {
  const key = snapshotKey(machineId, 'list');
  if (key !== null) lists.write(key, { savedAt: Date.now(), wobbas: [...wobbas] });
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

function snapshotKey(machineId: string, ...part: string[]): string | null {
  const scope = mobileCacheScope();
  return scope === null || !machineId ? null : encodeScopedKey([scope, machineId, ...part]);
}
