/**
 * The personas of each machine, shown until it answers: the one that its home opened last, and the list of all. Beside them,
 * the machine whose personas the home showed last.
 */
import { z } from 'zod';
import { encodeScopedKey, mobileCacheGeneration, mobileCacheScope } from './cacheScope';
import { createDatedStore } from './datedStore';

const SNAPSHOT_VALID_FOR_MS = 30 * 24 * 60 * 60 * 1000;

const wobbaHomeSnapshotSchema = z.object({
  savedAt: z.number(),
  wobba: z.looseObject({ id: z.string().min(1), mainThreadId: z.string().min(1) }),
});

export type WobbaHomeSnapshot = z.infer<typeof wobbaHomeSnapshotSchema>;

const wobbaListSchema = z.object({ savedAt: z.number(), wobbas: z.array(z.unknown()) });

const homeMachineSchema = z.object({ savedAt: z.number(), machineId: z.string() });

const place = { id: 'wobba-home-snapshot', validForMs: SNAPSHOT_VALID_FOR_MS };
const store = createDatedStore({ ...place, schema: wobbaHomeSnapshotSchema });
const lists = createDatedStore({ ...place, schema: wobbaListSchema });
const homeMachines = createDatedStore({ ...place, schema: homeMachineSchema });
/** The stored record is read once for each account, and written once in each run, so that it doesn't expire in use. */
let cachedHomeMachine: { generation: number; machineId: string; isSaved: boolean } | null = null;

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

/** Also forgets the list of its personas. */
export function forgetWobbaHomeSnapshot(machineId: string): void {
  for (const key of [snapshotKey(machineId), snapshotKey(machineId, 'list')]) {
    if (key !== null) store.delete(key);
  }
}

/** Without a cached list, the home's persona may still be known. */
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

/** Empty when none is stored. */
export function loadHomeMachineId(): string {
  const generation = mobileCacheGeneration();
  if (cachedHomeMachine?.generation !== generation) {
    const key = homeMachineKey();
    const machineId = (key && homeMachines.read(key)?.machineId) || '';
    cachedHomeMachine = { generation, machineId, isSaved: false };
  }
  return cachedHomeMachine.machineId;
}

export function saveHomeMachineId(machineId: string): void {
  if (cachedHomeMachine?.isSaved && loadHomeMachineId() === machineId) return;
  const key = homeMachineKey();
  if (key === null) return;
  homeMachines.write(key, { savedAt: Date.now(), machineId });
  cachedHomeMachine = { generation: mobileCacheGeneration(), machineId, isSaved: true };
}

export function clearWobbaHomeSnapshots(): void {
  store.clear();
  cachedHomeMachine = null;
}

/** The home shows a cached persona only while it is unknown whether the machine has personas. */
export function wobbaHomeModeWithSnapshot<Mode extends string>(
  mode: Mode,
  capability: string,
  hasSnapshot: boolean,
): { mode: Mode | 'wobba'; offline: boolean } {
  return mode === 'pending' && capability === 'unknown' && hasSnapshot
    ? { mode: 'wobba', offline: true }
    : { mode, offline: false };
}

function homeMachineKey(): string | null {
  const scope = mobileCacheScope();
  return scope === null ? null : encodeScopedKey([scope]);
}

function snapshotKey(machineId: string, ...part: string[]): string | null {
  const scope = mobileCacheScope();
  return scope === null || !machineId ? null : encodeScopedKey([scope, machineId, ...part]);
}
