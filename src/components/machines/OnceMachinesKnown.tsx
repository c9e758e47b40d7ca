import type { ReactNode } from 'react';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useIsDataReady } from '@/sync/store/settingsHooks';

/** Holds back the words that there is no machine while the account's machines aren't known, as without a network. */
export function OnceMachinesKnown({ children }: { children: ReactNode }) {
  return useIsDataReady() ? children : <CenteredNotice testID="load-waiting" />;
}
