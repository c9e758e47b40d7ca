/** The phone's home: the persona's conversation and three further tabs, with a tab bar drawn by the app. */

import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { moveUser } from '@/components/navigation/backTrail';
import { JsTabBarReserveContext, TabsInDrawerContext } from '@/components/navigation/tabBarInset';
import {
  resolveWobbaTab,
  useWobbaTabStore,
  type WobbaTab,
  wobbaTabsFor,
} from '@/components/navigation/wobbaTabStore';
import { CountBadge } from '@/components/ui/CountBadge';
import { Icon } from '@/components/ui/icons/Icon';
import { onDemand } from '@/components/ui/onDemand';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';
import { useIsLowWindow } from '@/hooks/useDeviceClass';
import { CoveredScreenContext, useScreenCovered } from '@/hooks/useScreenActive';
import { useWindowValue } from '@/hooks/useWindowValue';
import { isPageLowered } from '@/platform/fullWindow';
import { useKeyboardVisible } from '@/platform/softKeyboard';
import { useInboxUnreadBadge } from '@/sync/inbox/inboxUnreadBadge';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useScheduledBadge } from '@/sync/tasks/useScheduledBadge';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { type PageBadge, scheduledBadge, unreadBadge } from '../sidebar/useSidebarPages';
import { WobbaHome } from './WobbaHome';
import { JS_TAB_BAR_ESTIMATE, jsTabBarLayout, WOBBA_TAB_SPECS } from './wobbaTabs';

const ScheduledTasksTab = onDemand(() =>
  import('@/components/tasks/scheduled/ScheduledTasksScreen').then((module) => module.ScheduledTasksTab),
);

const IdeasTab = onDemand(() =>
  import('@/components/wobba/ideas/IdeasTabScreen').then((module) => module.IdeasTabScreen),
);

const InboxTab = onDemand(() => import('@/components/inbox/InboxPage').then((module) => module.InboxTab));

export function WobbaTabsShell() {
  const { bottom } = useSafeAreaInsets();
  const machineId = useWobbaMachineId();
  const tabs = wobbaTabsFor(isRouteHiddenOnStorefront('/inbox'));
  const shown = useWobbaTabStore(({ tab }) => resolveWobbaTab(tab, tabs));
  const unread = useInboxUnreadBadge(machineId, tabs.includes('inbox'));
  const scheduled = useScheduledBadge(machineId);
  const [barHeight, setBarHeight] = useState<number | null>(null);
  const padding = barHeight ?? JS_TAB_BAR_ESTIMATE + bottom;
  // The other tabs keep the bar, since it alone leads back from them.
  const isInDrawer = useIsLowWindow() && shown === 'home';
  // A keyboard that lies over the page covers the padding as well.
  const keepsPadding = !useWindowValue(isPageLowered);
  const layout = jsTabBarLayout(useKeyboardVisible() || isInDrawer, padding, keepsPadding);
  const contentPaddingBottom = isInDrawer ? bottom : layout.contentPaddingBottom;

  const badges: Partial<Record<WobbaTab, PageBadge>> = {
    inbox: unreadBadge(unread),
    scheduled: scheduledBadge(scheduled),
  };
  return (
    <View style={[styles.fill, { paddingBottom: contentPaddingBottom }]}>
      <JsTabBarReserveContext value={contentPaddingBottom}>
        <View style={styles.fill}>
          {/* The home keeps its size beneath the other tabs, and so its scroll position. */}
          <View aria-hidden={shown !== 'home'} style={[styles.layer, shown !== 'home' && styles.away]}>
            <CoveredScreenContext value={useScreenCovered() || shown !== 'home'}>
              <TabsInDrawerContext value={isInDrawer ? { tabs, openTab } : null}>
                <WobbaHome />
              </TabsInDrawerContext>
            </CoveredScreenContext>
          </View>
          {shown === 'scheduled' && <ScheduledTasksTab />}
          {shown === 'ideas' && <IdeasTab />}
          {shown === 'inbox' && <InboxTab />}
        </View>
      </JsTabBarReserveContext>
      <View
        role="tablist"
        onLayout={({ nativeEvent: { layout } }) => layout.height > 0 && setBarHeight(layout.height)}
        style={[styles.bar, { display: layout.barDisplay, paddingBottom: bottom }]}
      >
        <View style={styles.tabs}>
          {tabs.map((tab) => (
            <Tab key={tab} tab={tab} selected={tab === shown} badge={badges[tab]} />
          ))}
        </View>
      </View>
    </View>
  );
}

function openTab(tab: WobbaTab): void {
  moveUser(() => {
    useWobbaTabStore.getState().setTab(tab);
    return 'none';
  });
}

function Tab({ tab, selected, badge }: { tab: WobbaTab; selected: boolean; badge?: PageBadge }) {
  const { colors } = useUnistyles().theme;
  const { label, icon, selectedIcon } = WOBBA_TAB_SPECS[tab];
  return (
    <PlainPressable
      role="tab"
      aria-selected={selected}
      accessibilityLabel={badge && badge.count > 0 ? `${label()}, ${badge.label}` : label()}
      onPress={() => openTab(tab)}
      style={styles.tab}
      testID={`tab-${tab}`}
    >
      <View>
        <Icon
          name={selected ? selectedIcon : icon}
          size={24}
          color={selected ? colors.text : colors.textSecondary}
        />
        <View style={styles.badge}>{badge && <CountBadge {...badge} />}</View>
      </View>
      <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.label, selected && styles.selectedLabel]}>
        {label()}
      </Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  fill: { flex: 1 },
  layer: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  away: { opacity: 0, pointerEvents: 'none', _web: { visibility: 'hidden' } },
  bar: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    left: 0,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  tabs: { flexDirection: 'row' },
  tab: {
    flex: 1,
    minWidth: 0,
    minHeight: JS_TAB_BAR_ESTIMATE - 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
  },
  badge: { position: 'absolute', top: -ui.space[1], left: ui.space[4] },
  label: { ...ui.type.caption, color: theme.colors.textSecondary },
  selectedLabel: { ...semiBoldText(), color: theme.colors.text },
}));
