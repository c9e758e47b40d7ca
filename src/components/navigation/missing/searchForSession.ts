/** Repeats the search for a session until a machine has it, or all of them report that it is gone. */
import {
  type MissingSessionView,
  retryDelayMs,
  SESSION_UNREACHABLE_AFTER_MS,
  type SessionProbeResult,
} from '@/sync/sessionExistence';
import { type Clock, systemClock } from '@/utils/clock';

export type SessionSearch = {
  /** Searches again after something has changed that may help, even if the session was reported as gone. */
  wake(): void;
  /** Searches again on the user's request, and also restarts the time after which the session counts as unreachable. */
  restart(): void;
  end(): void;
};

/** `ask` must not reject. */
export function searchForSession(
  ask: () => Promise<SessionProbeResult['kind']>,
  show: (view: MissingSessionView) => void,
  clock: Clock = systemClock,
): SessionSearch {
  let isOver = false;
  let isAsking = false;
  let isWoken = false;
  let fruitless = 0;
  let shown: MissingSessionView = 'resolving';
  let cancelRetry = () => {};
  let cancelDeadline = () => {};

  const change = (view: MissingSessionView) => {
    if (view !== shown) show(view);
    shown = view;
  };
  const beginWaiting = () => {
    cancelDeadline();
    // The time runs from the start, since a request to a silent machine takes longer than this to fail.
    cancelDeadline = clock.after(SESSION_UNREACHABLE_AFTER_MS, () => change('unreachable'));
    change('resolving');
  };

  const pass = async (): Promise<void> => {
    cancelRetry();
    isAsking = true;
    isWoken = false;
    const outcome = await ask();
    isAsking = false;
    if (isOver) return;
    if (outcome === 'notFound') {
      fruitless = 0;
      cancelDeadline();
      change('deleted');
    } else if (outcome === 'unknown') {
      if (shown === 'deleted') beginWaiting();
      cancelRetry = clock.after(retryDelayMs(fruitless), () => void pass());
      fruitless += 1;
    }
    // This search did not include a machine that has come online meanwhile.
    if (isWoken) void pass();
  };

  const wake = () => {
    if (isAsking) isWoken = true;
    else void pass();
  };

  beginWaiting();
  void pass();
  return {
    wake,
    restart: () => {
      fruitless = 0;
      beginWaiting();
      wake();
    },
    end: () => {
      isOver = true;
      cancelRetry();
      cancelDeadline();
    },
  };
}
