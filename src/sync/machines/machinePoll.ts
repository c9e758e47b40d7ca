import { type Clock, systemClock } from '@/utils/clock';
import { visibleInterval } from '@/utils/visibleInterval';
import { onMachineReturn } from './machineReturns';

/** After a failure it reads again this soon, then after twice as long each time, up to its own interval. */
export const POLL_RETRY_MS = 5_000;

export type MachinePollOptions = {
  /** From one read to the next while the app is visible. Without it only hints and the machine's return call for a read. */
  everyMs?: number;
  /** Listens for hints that something has changed; gives the function that ends that. */
  watch?: (readSoon: () => void) => () => void;
  /** Hints come in flocks: the read waits this long after the first. */
  settleMs?: number;
  /** The least time between the starts of two reads that follow hints. */
  spacingMs?: number;
  clock?: Clock;
};

export type MachinePoll = { readNow: () => Promise<void>; stop: () => void };

/**
 * Keeps fresh what the app knows of a machine, one read at a time. `read` stores what it learns and rejects when it learns
 * nothing. A hint during a read leads to another one after it; the machine's return does so only if the read fails.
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
    const isAskedAgain = isDueAgain || (hasFailed && repeatsOnFailure);
    repeatsOnFailure = false;
    if (isAskedAgain) readSoon();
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
    onMachineReturn([machineId], ({ isFirstNews }) => {
      // A read that is under way was asked for too early, and the next one may join a call that was.
      repeatsOnFailure = true;
      if (!isRunning && (hasFailed || !isFirstNews)) readSoon();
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
