import { useEffect } from 'react';
import { firstScreenWaits } from '@/utils/firstScreen';
import { useScreenCovered } from './useScreenActive';

/** For what stands on a screen in the place of its content, while that is on its way. */
export function useFirstScreenWaits(isWaiting = true): void {
  // The home lies beneath every page that is opened by its address.
  const waits = !useScreenCovered() && isWaiting;
  useEffect(() => (waits ? firstScreenWaits() : undefined), [waits]);
}
