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
      // Whoever stops the turn also tells why that failed. Here it can be tried again.
      setAborting(false);
    }
  };
  return { isAborting, abort };
}
