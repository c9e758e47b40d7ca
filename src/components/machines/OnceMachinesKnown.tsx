import type { ReactNode } from 'react';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useIsDataReady } from '@/sync/store/settingsHooks';

/** For a text such as "No machines yet", which is true only once the account's machines have loaded. */
export function OnceMachinesKnown({ children }: { children: ReactNode }) {
  return useIsDataReady() ? children : <CenteredNotice testID="load-waiting" />;
}
