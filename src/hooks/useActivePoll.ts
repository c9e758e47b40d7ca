import { useEffect, useRef } from 'react';
import { useLatest } from '@/loading/useLatest';
import { useDocumentVisible, useScreenActive } from './useScreenActive';

/**
 * Calls back at intervals while its screen is in use (or, in the mode "document", while the app's window shows), and at
 * once when that comes back into use. Returns whether it is in use.
 */
export function useActivePoll(
  callback: () => void,
  intervalMs: number,
  enabled: boolean,
  mode: 'screen' | 'document' = 'screen',
): boolean {
  const screenActive = useScreenActive();
  const documentVisible = useDocumentVisible();
  const inUse = mode === 'screen' ? screenActive : documentVisible;
  const isWanted = enabled && intervalMs > 0;
  const hasMissed = useRef(false);
  const poll = useLatest(callback);

  useEffect(() => {
    if (!isWanted) return;
    if (!inUse) {
      hasMissed.current = true;
      return;
    }
    if (hasMissed.current) {
      hasMissed.current = false;
      poll.current();
    }
    const timer = setInterval(() => poll.current(), intervalMs);
    return () => clearInterval(timer);
  }, [isWanted, inUse, intervalMs, poll]);

  return inUse;
}
