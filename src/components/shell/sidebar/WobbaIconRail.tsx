/** Icons for the app's main pages, at the window's edge. */
import { router, useGlobalSearchParams, usePathname } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { moveUser } from '@/components/navigation/backTrail';
import { navigatePeer } from '@/components/navigation/runConversationNav';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { CountBadge } from '@/components/ui/CountBadge';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Tooltip } from '@/components/ui/Tooltip';
import { RAIL_TOP_INSET, WOBBA_ICON_RAIL_WIDTH } from '@/components/wobba/desktop/desktopMetrics';
import { useWobbaDesktopSidebarCollapsed } from '@/components/wobba/desktop/desktopShellState';
import { dragRegionProps } from '@/platform/desktopWindow';
import { useInboxUnreadBadge } from '@/sync/inbox/inboxUnreadBadge';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useScheduledBadge } from '@/sync/tasks/useScheduledBadge';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const SCHEDULED = '/settings/scheduled-tasks';

/** In the drawer, the shell's toggle lies above the icons, and there is nothing to collapse. */
export function WobbaIconRail({ inDrawer }: { inDrawer: boolean }) {
  const path = usePathname();
  const machineId = useWobbaMachineId();
  const [isCollapsed, setCollapsed] = useWobbaDesktopSidebarCollapsed();
  const unread = useInboxUnreadBadge(machineId);
  const scheduled = useScheduledBadge(machineId);

  // The details of a list's entry are parameters of the list's page. Its icon then leads back to the list.
  const isAtDetails = Object.keys(useGlobalSearchParams()).length > 0 && path !== '/';
  const go = (href: string) => moveUser(() => navigatePeer(router, href, isAtDetails ? null : path));
  const showsChats = path === '/' || path.startsWith('/wobba/');
  return (
    <View style={styles.rail} testID="icon-rail">
      <View style={inDrawer ? styles.toggle : styles.top} {...dragRegionProps()} />
      <RailIcon
        icon="chatbubble-ellipses"
        label={t('wobbaUi.chat')}
        active={showsChats}
        onPress={() => (showsChats && !inDrawer ? setCollapsed(!isCollapsed) : go('/'))}
        testID="rail-chats"
      />
      <RailIcon
        icon="file-tray-outline"
        label={t('tabs.inbox')}
        active={path.startsWith('/inbox')}
        onPress={() => go('/inbox')}
        badge={{ count: unread, urgent: true, label: t('wobbaUi.unreadCount', { count: unread }) }}
        testID="rail-inbox"
      />
      <RailIcon
        icon="timer-outline"
        label={t('tabs.scheduledTasks')}
        active={path.startsWith(SCHEDULED)}
        onPress={() => go(settingsHref('scheduled-tasks', { machineId }))}
        badge={{
          count: scheduled.count,
          urgent: scheduled.attention > 0,
          label:
            scheduled.attention > 0
              ? t('wobbaUi.activeAndFailedTasks', { count: scheduled.count, failed: scheduled.attention })
              : t('wobbaUi.activeTasks', { count: scheduled.count }),
        }}
        testID="open-scheduled-tasks"
      />
      <RailIcon
        icon="bulb-outline"
        label={t('wobbaUi.ideas')}
        active={path === '/ideas'}
        onPress={() => go('/ideas')}
        testID="open-ideas"
      />
      <RailIcon
        icon="flash-outline"
        label={t('tabs.skills')}
        active={path.startsWith('/skills')}
        onPress={() => go('/skills')}
        testID="open-skills"
      />
      <View style={styles.fill} {...dragRegionProps()} />
      <RailIcon
        icon="settings-outline"
        label={t('tabs.settings')}
        active={path.startsWith('/settings') && !path.startsWith(SCHEDULED)}
        onPress={() => go('/settings')}
        testID="open-settings"
      />
    </View>
  );
}

function RailIcon({
  icon,
  label,
  active,
  onPress,
  badge,
  testID,
}: {
  icon: IconName;
  label: string;
  active: boolean;
  onPress: () => void;
  /** The label includes the count in words. */
  badge?: { count: number; urgent: boolean; label: string };
  testID: string;
}) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  const [hovered, setHovered] = useState(false);
  return (
    <PlainPressable
      accessibilityLabel={badge && badge.count > 0 ? `${label}, ${badge.label}` : label}
      aria-current={active ? 'page' : undefined}
      feedback="tint"
      onPress={() => {
        setHovered(false);
        onPress();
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
  active: { backgroundColor: theme.colors.accent.subtle },
  badge: { position: 'absolute', top: 4, left: 24 },
  tooltip: { left: PLACE_SIZE + ui.space[1] },
}));
