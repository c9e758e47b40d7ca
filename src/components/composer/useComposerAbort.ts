import { useEffect, useState } from 'react';
import { hapticsError } from '@/platform/haptics';

/** Whoever presses again sooner means the turn that has just ended, not that of a waiting message, which begins at once. */
const SECOND_PRESS_MS = 500;

/** Stops the agent's turn. `isAborting` lasts until shortly after the turn is over, so that one press is enough. */
export function useComposerAbort(onAbort: (() => Promise<void>) | undefined, isTurnRunning: boolean) {
  const [isAborting, setAborting] = useState(false);
  useEffect(() => {
    // No cleanup: the next turn must not keep the time from running out.
    if (isAborting && !isTurnRunning) setTimeout(() => setAborting(false), SECOND_PRESS_MS);
  }, [isAborting, isTurnRunning]);

  const abort = async () => {
    if (!onAbort || isAborting) return;
    hapticsError();
    setAborting(true);
    try {
      await onAbort();
    } catch {
      // `onAbort` has already shown its error. Here, the user can try again.
      setAborting(false);
    }
  };
  return { isAborting, abort };
}
