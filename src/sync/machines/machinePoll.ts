import { type Clock, systemClock } from '@/utils/clock';
import { visibleInterval } from '@/utils/visibleInterval';
import { onMachineReturn } from './machineReturns';

/** The delay of the first retry after a failure. It doubles each time, up to the poll's own interval. */
export const POLL_RETRY_MS = 5_000;

export type MachinePollOptions = {
  /** The interval between reads while the app is visible. Without it, only hints and the machine's return cause a read. */
  everyMs?: number;
  /** Subscribes to hints that something has changed; returns the function that unsubscribes. */
  watch?: (readSoon: () => void) => () => void;
  /** Hints come in bursts: the read waits this long after the first one. */
  settleMs?: number;
  /** The least time between the starts of two reads that follow hints. */
  spacingMs?: number;
  clock?: Clock;
};

export type MachinePoll = { readNow: () => Promise<void>; stop: () => void };

/**
 * Keeps the app's data of a machine fresh, one read at a time. `read` stores its result, and rejects when there is none. A
 * hint during a read leads to another one after it; the machine's return does so only if the read fails.
 */
export function startMachinePoll(
  machineId: string,
  read: () => Promise<unknown>,
  { everyMs, watch, settleMs = 0, spacingMs = 0, clock = systemClock }: MachinePollOptions,
): MachinePoll {
  let isRunning = false;
  let isDueAgain = false;
  let repeatsOnFailure = false;
  let hasFailed = false;
  let hasEnded = false;
  let startedAt = Number.NEGATIVE_INFINITY;
  let retryMs = POLL_RETRY_MS;
  let cancelHint: (() => void) | null = null;
  let stopInterval = () => {};

  async function readNow(): Promise<void> {
    if (isRunning) {
      isDueAgain = true;
      return;
    }
    isRunning = true;
    isDueAgain = false;
    startedAt = clock.now();
    hasFailed = await read().then(
      () => false,
      () => true,
    );
    isRunning = false;
    if (hasEnded) return;
    const readsAgain = isDueAgain || (hasFailed && repeatsOnFailure);
    repeatsOnFailure = false;
    if (readsAgain) readSoon();
    else waitForNext();
  }

  function waitForNext(): void {
    if (everyMs === undefined) return;
    stopInterval();
    const isTimeUp = () => {
      if (!isRunning) void readNow();
    };
    stopInterval = visibleInterval(isTimeUp, hasFailed ? Math.min(retryMs, everyMs) : everyMs, clock);
    retryMs = hasFailed ? retryMs * 2 : POLL_RETRY_MS;
  }

  function readSoon(): void {
    const delayMs = Math.max(settleMs, startedAt + spacingMs - clock.now());
    cancelHint ??= clock.after(delayMs, () => {
      cancelHint = null;
      void readNow();
    });
  }

  const ends = [
    watch?.(readSoon),
    onMachineReturn([machineId], ({ isInitial }) => {
      // A read that is under way began too early, and the next one may share its call.
      repeatsOnFailure = true;
      if (!isRunning && (hasFailed || !isInitial)) readSoon();
    }),
  ];
  void readNow();
  return {
    readNow,
    stop() {
      hasEnded = true;
      stopInterval();
      cancelHint?.();
      for (const end of ends) end?.();
    },
  };
}
