/** The phone's tabs with their labels and icons, and the height of their bar. */

import type { WobbaTab } from '@/components/navigation/wobbaTabStore';
import type { IconName } from '@/components/ui/icons/Icon';
import { t } from '@/text';

/** Height above the safe area, used until the bar has been measured. */
export const JS_TAB_BAR_ESTIMATE = 58;

type TabSpec = { label: () => string; icon: IconName; selectedIcon: IconName };

export const WOBBA_TAB_SPECS: Record<WobbaTab, TabSpec> = {
  // A brand name, which is the same in every language.
  home: { label: () => 'Wobba', icon: 'chatbubbles-outline', selectedIcon: 'chatbubbles' },
  inbox: { label: () => t('tabs.inbox'), icon: 'file-tray-full-outline', selectedIcon: 'file-tray-full' },
  scheduled: { label: () => t('tabs.scheduledTasks'), icon: 'time-outline', selectedIcon: 'time' },
  ideas: { label: () => t('wobbaUi.ideas'), icon: 'bulb-outline', selectedIcon: 'bulb' },
};

/** The keyboard hides the bar. */
export function jsTabBarLayout(keyboardVisible: boolean, padding: number, keepPadding = false) {
  return {
    contentPaddingBottom: keyboardVisible && !keepPadding ? 0 : padding,
    barDisplay: keyboardVisible ? 'none' : 'flex',
  } as const;
}
