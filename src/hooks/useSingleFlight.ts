import { useRef, useState } from 'react';
import { whilePending } from '@/components/ui/whilePending';

/** An action that runs once at a time, also when two presses come before its button shows as busy. */
export function useSingleFlight(action: () => Promise<unknown>): { running: boolean; run: () => void } {
  const [running, setRunning] = useState(false);
  const isRunning = useRef(false);
  const run = () => {
    if (isRunning.current) return;
    void whilePending(action, (pending) => {
      isRunning.current = pending;
      setRunning(pending);
    });
  };
  return { running, run };
}
