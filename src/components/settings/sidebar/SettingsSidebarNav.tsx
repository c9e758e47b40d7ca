/** The settings sidebar of a wide window: a button back to the app, the account, and all pages by group. */
import { router, usePathname } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import {
  findSettingsDestinationByPath,
  SETTINGS_CATEGORIES,
  type SettingsDestinationId,
} from '@/components/navigation/settingsDestinations';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { SearchField } from '@/components/ui/SearchField';
import { Text } from '@/components/ui/Text';
import { useChangelog } from '@/components/updates/changelog/useChangelog';
import { isDesktopSettingsSidebarRoute } from '@/components/wobba/desktop/desktopShellState';
import { hostedPurchaseAllowed } from '@/config/storefrontPolicy';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { CoveredScreenContext } from '@/hooks/useScreenActive';
import { isWebDeployment } from '@/sync/server/serverConfig';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SettingsSidebarAccountCards } from '../account/SettingsSidebarAccountCards';
import { leaveSettings } from '../pageBeforeSettings';
import { SettingsNavRow } from './SettingsNavRow';
import { SIDEBAR_ROW_ICON, SIDEBAR_ROW_INSET, sidebarRowLabel, sidebarRowStyle } from './sidebarRowStyle';
import { UserNavRows } from './UserNavRows';
import { visibleSettingsGroups } from './visibleSettings';

/**
 * Must have an entry for each group that visibleSettingsGroups can return. The const assertion
 * keeps the values as literal text keys.
 */
const GROUP_TITLES = {
  personal: 'settingsSweep.personal',
  integrations: 'settingsSweep.integrations',
  app: 'settingsSweep.app',
} as const;

/**
 * Keeps the search text and derives everything else from the path and the sign-in. The command
 * rows and the search field stay in place above the scrolling list. While a search is entered, the
 * account cards and the user's entries give way, so that only matching pages are listed; blanks
 * alone don't count as a search, just as in visibleSettingsGroups.
 */
export function SettingsSidebarNav() {
  // Both the selected row and isShown follow from the path, so the sidebar also keeps up with
  // navigation that started elsewhere.
  const path = usePathname();
  const signedIn = useIsSignedIn();
  const [search, setSearch] = useState('');
  // Undefined when no destination belongs to the path, and then no row is marked.
  const selectedId = findSettingsDestinationByPath(path)?.id;
  // The sidebar stays mounted while another part of the app is open.
  const isShown = isDesktopSettingsSidebarRoute(path);
  // Filtering keeps the category objects themselves, so the memoized rows of pages that still
  // match don't render again with each typed letter. The search field receives the number of pages
  // over all groups: a search for "ab" that leaves only "about" gives 1.
  const groups = visibleSettingsGroups(SETTINGS_CATEGORIES, search);

  // CoveredScreenContext tells the cards and the user's entries that they are out of view while
  // another part of the app is open. The page groups stay outside it, since they are remounted
  // through their key instead.
  return (
    <View style={styles.sidebar} {...{ dataSet: { sidebarNav: 'true' } }}>
      <CommandRow
        icon="chevron-back"
        label={t('common.back')}
        onPress={leaveSettings}
        testID="settings-back-to-app"
      />
      {!isWebDeployment() && (
        <CommandRow
          icon="server-outline"
          label={t('server.serverConfiguration')}
          onPress={() => router.push('/server')}
          testID="settings-server-configuration"
        />
      )}
      {signedIn && hostedPurchaseAllowed() && (
        <CommandRow
          icon="globe-outline"
          label={t('i18nSettings.myHosting')}
          onPress={() => navigateToSettings('hosted-machines')}
          testID="settings-hosted-machines"
        />
      )}
      <View style={styles.search}>
        <SearchField
          compact
          value={search}
          onChangeText={setSearch}
          found={groups.reduce((count, { categories }) => count + categories.length, 0)}
          placeholder={t('settingsSweep.searchSettings')}
          testID="settings-search-input"
        />
      </View>
      <ScrollView style={styles.fill} contentContainerStyle={styles.list}>
        {search.trim() === '' && (
          <CoveredScreenContext value={!isShown}>
            <SettingsSidebarAccountCards accountSelected={selectedId === 'account'} />
            <UserNavRows />
          </CoveredScreenContext>
        )}
        {/* The key remounts the groups each time, so that release notes lose their "new" mark once they were read. */}
        <PageGroups key={isShown ? 'shown' : 'hidden'} groups={groups} selectedId={selectedId} />
      </ScrollView>
    </View>
  );
}

/**
 * Lists the matching pages under the titles of their groups, or a note when nothing matches. It is
 * separate from SettingsSidebarNav so that a change of key can reset it without losing the search
 * text.
 */
function PageGroups({
  groups,
  selectedId,
}: {
  groups: ReturnType<typeof visibleSettingsGroups>;
  /**
   * Undefined equals no category id, so it leaves all rows unselected.
   */
  selectedId: SettingsDestinationId | undefined;
}) {
  // This must stay in this component, below the key. In SettingsSidebarNav, its state would
  // outlive the remount. It also has to come before the early return, because hooks must run in
  // the same order whether or not there are matches.
  const hasNews = useAppHasNews();
  if (groups.length === 0) return <Text style={styles.none}>{t('settingsUi.noMatches')}</Text>;
  return groups.map(({ group, categories }) => (
    <View key={group}>
      <Text role="heading" aria-level={2} style={styles.groupTitle}>
        {t(GROUP_TITLES[group])}
      </Text>
      {categories.map((category) => (
        <SettingsNavRow
          key={category.id}
          category={category}
          selected={category.id === selectedId}
          badge={category.id === 'about' && hasNews}
          onPress={openPage}
        />
      ))}
    </View>
  ));
}

/** Each page replaces the last one, so that going back leaves the settings. */
function openPage(id: SettingsDestinationId): void {
  // Defined outside the components, so it is the same function on every render and SettingsNavRow
  // can skip renders.
  navigateToSettings(id, { replace: true });
}

/** Whether there are unread release notes, or an update of the desktop app. */
function useAppHasNews(): boolean {
  // Both hooks are called first and their results combined afterwards. Joining the calls
  // themselves with || would skip the second hook whenever there are unread notes.
  const { hasUnread } = useChangelog();
  // A status that isn't there yet counts as no update.
  const hasUpdate = useStorage((state) => !!state.desktopUpdateStatus?.available);
  return hasUnread || hasUpdate;
}

/**
 * A row for an action rather than a page in the groups. It has no selected state and its color is
 * fixed, so the row for hosted machines isn't highlighted even while that page is open.
 */
function CommandRow({
  icon,
  label,
  onPress,
  testID,
}: {
  icon: IconName;
  label: string;
  onPress: () => void;
  testID: string;
}) {
  const { text } = useUnistyles().theme.colors;
  return (
    <PlainPressable onPress={onPress} pressedStyle={styles.pressed} style={styles.command} testID={testID}>
      <View style={styles.icon}>
        <Icon name={icon} size={16} color={text} />
      </View>
      <Text numberOfLines={1} style={styles.commandLabel}>
        {label}
      </Text>
    </PlainPressable>
  );
}

/**
 * The rows, the search field and the pressed state share their sizes and colors with
 * SettingsNavRow through sidebarRowStyle, so both kinds of row line up.
 */
const styles = StyleSheet.create((theme) => ({
  sidebar: { flex: 1, paddingTop: ui.space[2] },
  command: sidebarRowStyle(theme.colors.sidebar.rowSelected),
  pressed: { backgroundColor: theme.colors.sidebar.rowSelected },
  icon: { width: SIDEBAR_ROW_ICON, alignItems: 'center' },
  commandLabel: { ...sidebarRowLabel, ...semiBoldText(), color: theme.colors.text },
  search: { paddingHorizontal: SIDEBAR_ROW_INSET, paddingVertical: ui.space[2] },
  fill: { flex: 1 },
  list: { gap: ui.space[2], paddingBottom: ui.space[4] },
  none: { ...ui.type.secondary, paddingHorizontal: ui.space[5], color: theme.colors.textSecondary },
  groupTitle: {
    ...ui.type.caption,
    ...semiBoldText(),
    paddingHorizontal: ui.space[5],
    paddingTop: ui.space[2],
    paddingBottom: ui.space[1],
    color: theme.colors.textSecondary,
  },
}));
