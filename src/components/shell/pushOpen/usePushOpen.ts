import { router, useGlobalSearchParams, usePathname, useRootNavigationState } from 'expo-router';
import { useEffect, useState } from 'react';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { PushOpener } from './PushOpener';

/** Returns a stable function that opens the data of a tapped notification. */
export function usePushOpen(): (data: unknown) => void {
  const [opener] = useState(() => new PushOpener(router));
  const ready = Boolean(useRootNavigationState()?.key);
  const pathname = usePathname();
  const { session } = useGlobalSearchParams();
  const selectedSession = [session].flat()[0] ?? '';
  const wide = useIsTablet();
  // This hook makes the machine report whether it offers personas, even if no home is on screen.
  useWobbaHomeMode();

  useEffect(() => opener.start(), [opener]);
  useEffect(() => {
    opener.setPlace(ready ? { pathname, selectedSession, wide } : null);
  }, [opener, ready, pathname, selectedSession, wide]);

  return opener.tap;
}
