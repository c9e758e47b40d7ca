import { CenteredNotice } from '@/components/ui/CenteredNotice';
import type { WobbaTab } from '@/components/wobba/wobbaTabStore';
import { t } from '@/text';
import { WOBBA_TAB_SPECS } from './wobbaTabs';

/** The inbox has no screen today: its tab says so. */
export function UpcomingTab({ tab }: { tab: WobbaTab }) {
  const { icon, label } = WOBBA_TAB_SPECS[tab];
  return (
    <CenteredNotice
      icon={icon}
      title={label()}
      hint={t('wobbaUi.notAvailableYet')}
      testID={`upcoming-${tab}`}
    />
  );
}
