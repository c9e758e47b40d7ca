/** Keeps the work items of a persona fresh while a view shows them: one watcher, however many views. */
import { type Clock, systemClock } from '@/utils/clock';
import { subscribeAppEvent, subscribeCardInvalidatingHints } from '../machines/appEvents';
import { startMachinePoll } from '../machines/machinePoll';
import { machineWobbaWorkItems } from '../ops/wobbas';
import { capLegacyHead } from './workItemPages';
import {
  parseWobbaWorkItems,
  parseWobbaWorkItemUpdated,
  WORK_ITEMS_DONE_PAGE,
  type WobbaWorkItemsResponse,
} from './workItemRecords';
import { useWorkItemsStore, type WorkItemsEntry, workItemsKey } from './workItemsStore';

export const WORK_ITEMS_REFETCH_DEBOUNCE_MS = 250;

type Watcher = {
  refs: number;
  /** Of the latest view: a machine that was updated pages by itself from then on. */
  paging: boolean;
  read: () => Promise<void>;
  stop: () => void;
};

const watchers = new Map<string, Watcher>();

/**
 * Reads the head. Null for an answer that can't be read.
 * @param doneLimit how many finished items to request from an older machine
 */
export async function fetchWobbaWorkItems(
  machineId: string,
  wobbaId: string,
  paging: boolean,
  doneLimit = WORK_ITEMS_DONE_PAGE,
): Promise<Extract<WorkItemsEntry, { state: 'ok' }> | null> {
  const limit = paging ? WORK_ITEMS_DONE_PAGE : doneLimit;
  const data = parseWobbaWorkItems(await machineWobbaWorkItems(machineId, wobbaId, limit));
  if (!data) return null;
  if (paging) return { state: 'ok', data, paging };
  const { head, rest } = capLegacyHead(data, Date.now());
  return { state: 'ok', data: head, paging, legacy: rest };
}

export function shouldRefetchOnPush(
  payload: unknown,
  wobbaId: string,
  data: WobbaWorkItemsResponse | null | undefined,
): boolean {
  const update = parseWobbaWorkItemUpdated(payload);
  return update?.wobbaId === wobbaId && (!data || update.revision > data.revision);
}

/** Returns the function that releases the watcher. */
export function watchWorkItems(
  machineId: string,
  wobbaId: string,
  paging: boolean,
  clock: Clock = systemClock,
): () => void {
  const key = workItemsKey(machineId, wobbaId);
  const watcher = watchers.get(key) ?? { refs: 0, paging, read: async () => {}, stop: () => {} };
  watcher.refs += 1;
  watcher.paging = paging;
  if (!watchers.has(key)) {
    watchers.set(key, watcher);
    watcher.stop = startWatcher(watcher, { key, machineId, wobbaId, clock });
  }
  let isWatching = true;
  return () => {
    if (!isWatching) return;
    isWatching = false;
    watcher.refs -= 1;
    if (watcher.refs > 0) return;
    watchers.delete(key);
    watcher.stop();
  };
}

/** Reads again at once, for a view that shows the persona's items. Never fails: the store has the outcome. */
export async function rereadWorkItems(machineId: string, wobbaId: string): Promise<void> {
  await watchers.get(workItemsKey(machineId, wobbaId))?.read();
}

function startWatcher(
  watcher: Watcher,
  { key, machineId, wobbaId, clock }: { key: string; machineId: string; wobbaId: string; clock: Clock },
): () => void {
  const { set } = useWorkItemsStore.getState();
  const stored = () => useWorkItemsStore.getState().entries.get(key);
  if (!stored()) set(key, { state: 'loading', data: null });

  // Views that are shown later find the outcome in the store, so it is kept even after the last one has gone.
  const read = async () => {
    try {
      const head = await fetchWobbaWorkItems(machineId, wobbaId, watcher.paging);
      if (!head) throw new Error('Unreadable work items');
      set(key, head);
    } catch (error) {
      set(key, { state: 'error', data: null, error });
      throw error;
    }
  };
  const watch = (readSoon: () => void) => {
    const ends = [
      subscribeAppEvent('norvo:work-item-updated', (payload) => {
        if (shouldRefetchOnPush(payload, wobbaId, stored()?.data)) readSoon();
      }),
      subscribeAppEvent('norvo:card-updated', readSoon),
      subscribeCardInvalidatingHints(readSoon),
    ];
    return () => {
      for (const end of ends) end();
    };
  };
  const poll = startMachinePoll(machineId, read, { settleMs: WORK_ITEMS_REFETCH_DEBOUNCE_MS, watch, clock });
  watcher.read = poll.readNow;
  return poll.stop;
}
