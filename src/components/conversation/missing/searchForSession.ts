/** Asks for a session again and again until a machine has it, or all say that it is gone. */
import {
  type MissingSessionView,
  retryDelayMs,
  SESSION_UNREACHABLE_AFTER_MS,
  type SessionProbeResult,
} from '@/sync/sessionExistence';
import { type Clock, systemClock } from '@/utils/clock';

export type SessionSearch = {
  /** Something has changed that may bring an answer: it asks anew, also for a session that was gone. */
  wake(): void;
  /** The user asks for it: the wait for an answer begins anew too. */
  restart(): void;
  end(): void;
};

/** `ask` must not fail. */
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
    // From the start: a machine that stays silent takes longer than this to count as no answer.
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
    // A machine that came online meanwhile was not asked.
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
