import { useEffect } from 'react';
import { firstScreenWaits } from '@/utils/firstScreen';
import { useScreenCovered } from './useScreenActive';

/** For a view that stands in place of a screen's content while that loads. */
export function useFirstScreenWaits(isWaiting = true): void {
  // A covered screen doesn't count: the home lies beneath every page that is opened by its address.
  const waits = !useScreenCovered() && isWaiting;
  useEffect(() => (waits ? firstScreenWaits() : undefined), [waits]);
}
