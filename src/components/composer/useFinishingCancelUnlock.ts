import { useEffect, useState } from 'react';
import { stopCancelUnlocksInMs } from '@/realtime/stopCancelUnlock';

/** Whether the user may cancel the running transcription. At first that is locked. */
export function useFinishingCancelUnlock(isFinishing: boolean): boolean {
  const [isUnlocked, setUnlocked] = useState(false);
  useEffect(() => {
    if (!isFinishing) return;
    const timer = setTimeout(() => setUnlocked(true), stopCancelUnlocksInMs());
    return () => {
      clearTimeout(timer);
      setUnlocked(false);
    };
  }, [isFinishing]);
  return isFinishing && isUnlocked;
}
