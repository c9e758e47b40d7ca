/**
 * Fetches personas and their threads. An answer from a machine that the store no longer shows is returned to its
 * caller, but not stored.
 */
import { getCurrentLanguage } from '@/text';
import { elapsedSince } from '@/utils/clock';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { saveWobbaHomeSnapshot, saveWobbaList } from '../cache/wobbaHomeSnapshot';
import { subscribeAppEvent } from '../machines/appEvents';
import { forgetOnMachineReturn } from '../machines/machineReturns';
import { machineWobbaList, machineWobbaOpen, machineWobbaThreads, machineWobbaUpdate } from '../ops/wobbas';
import type { WobbaRecord, WobbaThread } from './wobbaRecords';
import { ownsProjection, useWobbaStore, WOBBA_LIST } from './wobbaStore';

export const WOBBA_LIST_FRESH_MS = 30_000;

/** Requests and times are kept by machine and language. */
const listRequests = new InflightDedupe<readonly WobbaRecord[]>();
const listStoredAt = new Map<string, number>();
/** Incremented by each change that a machine reports. */
let changes = 0;

subscribeAppEvent('norvo:wobba-updated', () => {
  changes += 1;
  listStoredAt.clear();
});
forgetOnMachineReturn(() => listStoredAt.clear());
// A change of machine empties the store, so the list that was fetched for it earlier no longer counts as fresh.
useWobbaStore.subscribe((state, before) => {
  if (state.machineId !== before.machineId) listStoredAt.clear();
});

/** With `fresh`, a list that was fetched a moment ago is enough. */
export function refreshWobbas(
  machineId: string,
  { fresh = false }: { fresh?: boolean } = {},
): Promise<readonly WobbaRecord[]> {
  const key = `${machineId}\0${getCurrentLanguage()}`;
  const isFresh = fresh && elapsedSince(listStoredAt.get(key) ?? -Infinity) < WOBBA_LIST_FRESH_MS;
  if (isFresh && !listRequests.has(key)) return Promise.resolve(useWobbaStore.getState().wobbas);
  return listRequests.run(key, () => fetchList(machineId, key));
}

/** Without an id it opens the machine's default persona. Its `mainThreadId` is the conversation to show. */
export async function openWobba(machineId: string, wobbaId?: string): Promise<WobbaRecord> {
  const wobba = await machineWobbaOpen(machineId, wobbaId);
  const { upsertWobba, noteSnapshotChanged } = useWobbaStore.getState();
  if (ownsProjection(machineId)) upsertWobba(wobba);
  if (!wobbaId || wobba.isDefault) {
    saveWobbaHomeSnapshot(machineId, wobba);
    noteSnapshotChanged();
  }
  return wobba;
}

/** Changes a persona on its machine. Every screen shows the new record at once; the list follows. */
export async function updateWobba(
  machineId: string,
  wobbaId: string,
  change: Partial<Pick<WobbaRecord, 'name' | 'color' | 'workdir'>>,
): Promise<WobbaRecord> {
  const wobba = await machineWobbaUpdate(machineId, { ...change, wobbaId });
  if (ownsProjection(machineId)) useWobbaStore.getState().upsertWobba(wobba);
  refreshWobbas(machineId).catch(() => {});
  return wobba;
}

export async function refreshWobbaThreads(
  machineId: string,
  wobbaId: string,
): Promise<readonly WobbaThread[]> {
  const answer = machineWobbaThreads(machineId, wobbaId);
  const { threads, touchedWorkspaces } = await notingFailure(machineId, wobbaId, answer);
  if (ownsProjection(machineId)) {
    const { setThreads, setTouchedWorkspaces } = useWobbaStore.getState();
    setThreads(wobbaId, threads);
    setTouchedWorkspaces(wobbaId, touchedWorkspaces);
  }
  return threads;
}

async function fetchList(machineId: string, key: string): Promise<readonly WobbaRecord[]> {
  const wobbas = await notingFailure(machineId, WOBBA_LIST, askForList(machineId));
  if (ownsProjection(machineId)) {
    listStoredAt.set(key, Date.now());
    useWobbaStore.getState().setWobbas(wobbas);
    saveWobbaList(machineId, wobbas);
  }
  return wobbas;
}

async function askForList(machineId: string): Promise<readonly WobbaRecord[]> {
  const changesBefore = changes;
  const wobbas = await machineWobbaList(machineId);
  // The answer may be older than the change: it would bring back a deleted persona, or take away a new one.
  return changes === changesBefore ? wobbas : machineWobbaList(machineId);
}

/** Records a failure, so that every view can say why there is nothing to show. */
async function notingFailure<Answer>(
  machineId: string,
  what: string,
  answer: Promise<Answer>,
): Promise<Answer> {
  try {
    return await answer;
  } catch (error) {
    if (ownsProjection(machineId)) useWobbaStore.getState().noteFailure(what, error);
    throw error;
  }
}
