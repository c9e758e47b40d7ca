/** Icons for the app's main pages, at the window's edge. */
import { usePathname } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { useSettingsSidebarShell } from '@/components/navigation/useSettingsSidebarShell';
import { CountBadge } from '@/components/ui/CountBadge';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Tooltip } from '@/components/ui/Tooltip';
import { RAIL_TOP_INSET, WOBBA_ICON_RAIL_WIDTH } from '@/components/wobba/desktop/desktopMetrics';
import { useWobbaDesktopSidebarCollapsed } from '@/components/wobba/desktop/desktopShellState';
import { dragRegionProps } from '@/platform/desktopWindow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { SCHEDULED, type SidebarPage, useGoToPage, useSidebarPages } from './useSidebarPages';

/** In the drawer, the shell's toggle lies above the icons, and there is nothing to collapse. */
export function WobbaIconRail({ inDrawer }: { inDrawer: boolean }) {
  const path = usePathname();
  // The chat icon does two jobs. If the chats are showing, pressing it collapses or expands the
  // panel; from another page it goes to '/'. In the drawer it goes to '/' in both cases.
  // `MoreMenu` in the list panel sets this same state.
  const [isCollapsed, setCollapsed] = useWobbaDesktopSidebarCollapsed();
  const pages = useSidebarPages();
  const goToPage = useGoToPage();
  // Where the sidebar lists the settings, their own address only leads on to the first page.
  const settings = useSettingsSidebarShell() ? settingsHref('general') : '/settings';
  // True for '/' and for '/wobba/abc', but false for '/settings'. The settings icon has a similar
  // test, which excludes paths starting with `SCHEDULED`, so it isn't marked as current there.
  const showsChats = path === '/' || path.startsWith('/wobba/');
  return (
    <View style={styles.rail} testID="icon-rail">
      <View style={inDrawer ? styles.toggle : styles.top} {...dragRegionProps()} />
      <RailIcon
        icon="chatbubble-ellipses"
        label={t('wobbaUi.chat')}
        active={showsChats}
        open={() => (showsChats && !inDrawer ? setCollapsed(!isCollapsed) : goToPage('/'))}
        testID="rail-chats"
      />
      {pages.map((page) => (
        <RailIcon key={page.testID} {...page} />
      ))}
      <View style={styles.fill} {...dragRegionProps()} />
      <RailIcon
        icon="settings-outline"
        label={t('tabs.settings')}
        active={path.startsWith('/settings') && !path.startsWith(SCHEDULED)}
        open={() => goToPage(settings)}
        testID="open-settings"
      />
    </View>
  );
}

/**
 * Takes the same shape as the entries of `useSidebarPages`, so those can be spread into it, and
 * the chat and settings icons fill it by hand. The count is spoken only when above zero, and the
 * tooltip shows the plain label without it.
 */
function RailIcon({ icon, label, active, open, badge, testID }: SidebarPage) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  const [hovered, setHovered] = useState(false);
  return (
    <PlainPressable
      accessibilityLabel={badge && badge.count > 0 ? `${label}, ${badge.label}` : label}
      aria-current={active ? 'page' : undefined}
      feedback="select"
      onPress={() => {
        // The pointer still rests on the icon after a press, so no hover-out has come yet. Without
        // this reset, the tooltip would stay over the content that was just opened. It returns
        // with the next hover-in.
        setHovered(false);
        open();
      }}
      onHoverIn={() => setHovered(true)}
      onHoverOut={() => setHovered(false)}
      style={[styles.place, active && styles.active]}
      testID={testID}
    >
      <Icon name={icon} size={22} color={active ? text : textSecondary} />
      <View style={styles.badge}>{badge && <CountBadge {...badge} />}</View>
      {hovered && <Tooltip label={label} style={styles.tooltip} />}
    </PlainPressable>
  );
}

/**
 * The tooltip's offset follows from this size, but the badge's is fixed. The 22 wide icon, centred
 * in 44, spans 11 to 33, so a badge at left 24 and top 4 overlaps its upper right corner. Another
 * size here would need new badge offsets.
 */
const PLACE_SIZE = 44;

const styles = StyleSheet.create((theme) => ({
  rail: {
    width: WOBBA_ICON_RAIL_WIDTH,
    alignItems: 'center',
    gap: ui.space[1],
    paddingBottom: ui.space[3],
    // The tooltips of its icons extend over the content beside it.
    zIndex: 1,
  },
  top: { height: RAIL_TOP_INSET, alignSelf: 'stretch' },
  toggle: { height: ui.space[3] + ui.control.compact + ui.space[2] },
  fill: { flex: 1, alignSelf: 'stretch' },
  place: {
    width: PLACE_SIZE,
    height: PLACE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
  },
  active: { backgroundColor: theme.colors.surfaceSelected },
  badge: { position: 'absolute', top: 4, left: 24 },
  tooltip: { left: PLACE_SIZE + ui.space[1] },
}));
