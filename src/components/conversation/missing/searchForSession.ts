/** Asks for a session again and again until a machine has it, or all say that it is gone. */
import {
  type MissingSessionView,
  retryDelayMs,
  SESSION_UNREACHABLE_AFTER_MS,
  type SessionProbeResult,
} from '@/sync/sessionExistence';
import { type Clock, systemClock } from '@/utils/clock';

/** Gives the function that ends the search. `ask` must not fail. */
export function searchForSession(
  ask: () => Promise<SessionProbeResult['kind']>,
  show: (view: MissingSessionView) => void,
  clock: Clock = systemClock,
): () => void {
  let isOver = false;
  let cancelRetry = () => {};
  // From the start: a machine that stays silent takes longer than this to count as no answer.
  const cancelDeadline = clock.after(SESSION_UNREACHABLE_AFTER_MS, () => show('unreachable'));

  const pass = async (attempt: number) => {
    const outcome = await ask();
    if (isOver) return;
    if (outcome === 'unknown') {
      cancelRetry = clock.after(retryDelayMs(attempt), () => void pass(attempt + 1));
      return;
    }
    cancelDeadline();
    if (outcome === 'notFound') show('deleted');
  };
  void pass(0);

  return () => {
    isOver = true;
    cancelRetry();
    cancelDeadline();
  };
}
