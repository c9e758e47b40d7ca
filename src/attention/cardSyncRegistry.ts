/** Keeps the cards of a machine fresh, without polling, for as long as any view needs them. */
import { startMachinePoll } from '@/sync/machines/machinePoll';
import { type Clock, systemClock } from '@/utils/clock';
import { createSharedRuns } from '@/utils/sharedRuns';

export const CARD_SYNC_FOCUS_MIN_INTERVAL_MS = 60_000;

/** "focus" only hints that something may have changed, so it causes at most one reload a minute. */
export type CardSyncReason = 'must' | 'focus';

export type CardSyncSources = {
  /** Never fails. */
  load(machineId: string, signal: AbortSignal): Promise<void>;
  /** Listens for whatever calls for a reload of the machine's cards; gives the function that ends that. */
  watch(machineId: string, reload: (reason: CardSyncReason) => void): () => void;
  clock?: Clock;
};

export type CardSyncRegistry = {
  retain(machineId: string): () => void;
  /** Does nothing for a machine that no view retains. */
  refresh(machineId: string): void;
};

export function createCardSyncRegistry({
  load,
  watch,
  clock = systemClock,
}: CardSyncSources): CardSyncRegistry {
  const reloads = new Map<string, () => void>();
  const retain = createSharedRuns((machineId) => {
    const ended = new AbortController();
    let loadedAt = Number.NEGATIVE_INFINITY;
    const read = async () => {
      await load(machineId, ended.signal);
      loadedAt = clock.now();
    };
    const watchMachine = (readSoon: () => void) => {
      reloads.set(machineId, readSoon);
      return watch(machineId, (reason) => {
        if (reason === 'must' || clock.now() - loadedAt >= CARD_SYNC_FOCUS_MIN_INTERVAL_MS) readSoon();
      });
    };
    const poll = startMachinePoll(machineId, read, { watch: watchMachine, clock });
    return () => {
      reloads.delete(machineId);
      ended.abort();
      poll.stop();
    };
  });
  return { retain, refresh: (machineId) => reloads.get(machineId)?.() };
}
