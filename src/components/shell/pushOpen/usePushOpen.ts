import { router, useGlobalSearchParams, usePathname, useRootNavigationState } from 'expo-router';
import { useEffect, useState } from 'react';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { PushOpener } from './PushOpener';

/** Gives the function that takes the data of a tapped notification. It stays the same. */
export function usePushOpen(): (data: unknown) => void {
  const [opener] = useState(() => new PushOpener(router));
  const ready = Boolean(useRootNavigationState()?.key);
  const pathname = usePathname();
  const { session } = useGlobalSearchParams();
  const selectedSession = [session].flat()[0] ?? '';
  const wide = useIsTablet();
  // It asks the machine whether it has personas, also while no home is on screen that would.
  useWobbaHomeMode();

  useEffect(() => opener.start(), [opener]);
  useEffect(() => {
    opener.setPlace(ready ? { pathname, selectedSession, wide } : null);
  }, [opener, ready, pathname, selectedSession, wide]);

  return opener.tap;
}
