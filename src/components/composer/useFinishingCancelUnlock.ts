import { useEffect, useState } from 'react';
import { stopCancelUnlocksInMs } from '@/realtime/stopCancelUnlock';

/** Whether a press may cancel the transcription that is under way. */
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
