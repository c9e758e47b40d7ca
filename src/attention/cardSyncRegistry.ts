/** Keeps the cards of a machine fresh, without polling, for as long as any view needs them. */
import { createHeldRuns } from '@/utils/heldRuns';

export const CARD_SYNC_FOCUS_MIN_INTERVAL_MS = 60_000;

/** "focus" is only a chance that something changed unseen, and is not followed more than once a minute. */
export type CardSyncReason = 'must' | 'focus';

export type CardSyncSources = {
  /** Never fails. */
  load(machineId: string, signal: AbortSignal): Promise<void>;
  /** Listens for whatever calls for a reload of the machine's cards; gives the function that ends that. */
  watch(machineId: string, reload: (reason: CardSyncReason) => void): () => void;
  now(): number;
};

export type CardSyncRegistry = {
  retain(machineId: string): () => void;
  /** Does nothing for a machine that no view holds. */
  refresh(machineId: string): void;
};

export function createCardSyncRegistry(sources: CardSyncSources): CardSyncRegistry {
  const syncs = new Map<string, ReturnType<typeof startSync>>();
  const retain = createHeldRuns((machineId) => {
    const sync = startSync(machineId, sources);
    syncs.set(machineId, sync);
    return () => {
      syncs.delete(machineId);
      sync.end();
    };
  });
  return { retain, refresh: (machineId) => syncs.get(machineId)?.reload('must') };
}

function startSync(machineId: string, { load, watch, now }: CardSyncSources) {
  const ended = new AbortController();
  let due = false;
  let running = false;
  let loadedAt = Number.NEGATIVE_INFINITY;

  const run = async () => {
    running = true;
    // All reasons that come in one task make one load.
    await Promise.resolve();
    while (due && !ended.signal.aborted) {
      due = false;
      await load(machineId, ended.signal);
      loadedAt = now();
    }
    running = false;
  };

  const reload = (reason: CardSyncReason) => {
    if (reason === 'focus' && now() - loadedAt < CARD_SYNC_FOCUS_MIN_INTERVAL_MS) return;
    due = true;
    if (!running) void run();
  };

  const endWatch = watch(machineId, reload);
  reload('must');
  return {
    reload,
    end() {
      ended.abort();
      endWatch();
    },
  };
}
