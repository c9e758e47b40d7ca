/**
 * On phones, the page of a web view runs in a process of its own. The system ends it when memory runs short, and the
 * view then stays blank until it is mounted anew.
 */
import { useEffect, useRef, useState } from 'react';
import { isAppActive, watchAppState } from './appState';

/** A page whose process ends this soon after a restart probably ends it itself, and would do so again and again. */
const ENDS_ITSELF_WITHIN_MS = 10_000;

/** The number of restarts belongs into the view's key, and `events` to its properties. */
export function usePageProcess({ onGiveUp }: { onGiveUp: () => void }) {
  const [restarts, setRestarts] = useState(0);
  const [endedBehind, setEndedBehind] = useState(false);
  const restartedAt = useRef(-Infinity);
  const handleEnd = () => {
    // Behind another app, the system would soon take the memory of a new process as well.
    if (!isAppActive()) return setEndedBehind(true);
    if (performance.now() - restartedAt.current < ENDS_ITSELF_WITHIN_MS) return onGiveUp();
    restartedAt.current = performance.now();
    setRestarts((count) => count + 1);
  };

  useEffect(() => {
    if (!endedBehind) return;
    const restartInFront = (isActive: boolean) => {
      if (!isActive) return;
      setEndedBehind(false);
      setRestarts((count) => count + 1);
    };
    restartInFront(isAppActive());
    return watchAppState(restartInFront);
  }, [endedBehind]);

  return { restarts, events: { onContentProcessDidTerminate: handleEnd, onRenderProcessGone: handleEnd } };
}
