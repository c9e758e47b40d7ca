import { useState } from 'react';
import { hapticsError } from '@/platform/haptics';

/** Stops the agent's turn. `isAborting` lasts until the turn is over, so that one press is enough. */
export function useComposerAbort(onAbort: (() => Promise<void>) | undefined, isTurnRunning: boolean) {
  const [isAborting, setAborting] = useState(false);
  if (isAborting && !isTurnRunning) setAborting(false);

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
