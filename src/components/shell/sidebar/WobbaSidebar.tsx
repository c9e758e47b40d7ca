/** The personas of the machine, and the way to other pages. In a phone's drawer also the account and the machine. */
import { router, usePathname } from 'expo-router';
import { use } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useDecisionDockSync } from '@/attention/useCardSync';
import { TabsInDrawerContext } from '@/components/navigation/tabBarInset';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { CountBadge } from '@/components/ui/CountBadge';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { WobbaUpdateNotice } from '@/components/updates/WobbaUpdateNotice';
import { WobbasFailure } from '@/components/wobba/ListFailure';
import { RailRow, RailSectionTitle } from '@/components/wobba/RailRow';
import { showNewWobbaDialog } from '@/components/wobba/showNewWobbaDialog';
import { useShownWobbaAndThread } from '@/components/wobba/shownWobba';
import { useFreshWobbas } from '@/components/wobba/useFreshWobbas';
import { WobbaRow } from '@/components/wobba/WobbaRow';
import { useDocumentVisible } from '@/hooks/useScreenActive';
import { useMachineSupportsSessionSearch } from '@/sync/personas/useMachineSupportsSessionSearch';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { WOBBA_TAB_SPECS } from '../home/wobbaTabs';
import { AccountSettingsBar } from './AccountSettingsBar';
import { DrawerMachineSwitch } from './MachineSelector';
import { useSidebarPages } from './useSidebarPages';

/** `onNavigate` is called before a conversation or a page opens. */
export function WobbaSidebar({
  onNavigate,
  inDrawer = false,
}: {
  onNavigate?: () => void;
  /**
   * Switches more than the top bars. It also selects which rows end the list, `DrawerPages` or
   * `TabletPages`, and is passed on as `onPhone` when looking up the shown persona.
   */
  inDrawer?: boolean;
}) {
  const machineId = useWobbaMachineId();
  useDecisionDockSync();
  useFreshWobbas(machineId, useDocumentVisible());
  const canSearchChats = useMachineSupportsSessionSearch(machineId);
  // The full list, in the store's order. This sidebar has no search field, so nothing is filtered
  // as it is in `WobbaListPanel`.
  const wobbas = useWobbaStore((state) => state.wobbas);
  const { wobbaId } = useShownWobbaAndThread({ onPhone: inDrawer });

  // Both the persona rows and the dialog for a new persona open conversations through this, so
  // `onNavigate` is called first in either case. On its own, `openConversation` would skip that
  // call.
  const open = (id: string) => {
    onNavigate?.();
    openConversation(id);
  };
  const openWobba = ({ id }: WobbaRecord) => open(id);
  const isSearching = usePathname() === '/session/search';
  // `onNavigate` runs even when the search is already the current page. Pressing the row in the
  // drawer on '/session/search' thus still notifies the caller, but doesn't push a second copy of
  // the page.
  const searchChats = () => {
    onNavigate?.();
    // On a tablet, the search may be open beside the sidebar already.
    if (!isSearching) router.push('/session/search');
  };
  return (
    <View style={styles.fill} testID="wobba-sidebar">
      {inDrawer && (
        <>
          <AccountSettingsBar onNavigate={onNavigate} />
          <DrawerMachineSwitch machineId={machineId} onSwitched={onNavigate} />
        </>
      )}
      {canSearchChats && (
        <View style={styles.search}>
          <NavigationRow
            icon="search"
            label={t('sessionSearch.entry')}
            onPress={searchChats}
            testID="open-session-search"
          />
        </View>
      )}
      <ScrollView style={styles.list} contentContainerStyle={styles.rows}>
        <WobbaUpdateNotice />
        <RailSectionTitle title={t('wobbaUi.mine')} />
        {wobbas.map((wobba) => (
          <WobbaRow key={wobba.id} wobba={wobba} active={wobba.id === wobbaId} onPress={openWobba} />
        ))}
        <WobbasFailure machineId={machineId} wobbaId={wobbaId} />
        <NavigationRow
          icon="add"
          label={t('wobbaUi.new')}
          disabled={!machineId}
          onPress={() => showNewWobbaDialog(machineId, open)}
          testID="new-wobba"
        />
        <View style={styles.space} />
        {inDrawer ? <DrawerPages onNavigate={onNavigate} /> : <TabletPages />}
      </ScrollView>
    </View>
  );
}

/**
 * Lists the skills page, followed by the tabs that the context says have moved into the drawer.
 * Labels in `WOBBA_TAB_SPECS` are functions, so their text is looked up on each render.
 */
function DrawerPages({ onNavigate }: { onNavigate?: () => void }) {
  // May be empty, in which case no tab rows appear and the skills row stands alone. The context
  // supplies both the tabs and the function that opens them, so the rows don't need to know any
  // tab's address.
  const moved = use(TabsInDrawerContext);
  return (
    <>
      <NavigationRow
        icon="flash-outline"
        label={t('tabs.skills')}
        onPress={() => router.push('/skills')}
        testID="open-skills"
      />
      {moved?.tabs
        .filter((tab) => tab !== 'home')
        .map((tab) => (
          <NavigationRow
            key={tab}
            icon={WOBBA_TAB_SPECS[tab].icon}
            label={WOBBA_TAB_SPECS[tab].label()}
            onPress={() => {
              // Precedes `openTab`, in the same order as for conversations, so the caller hears of
              // the move before the page changes.
              onNavigate?.();
              moved.openTab(tab);
            }}
            testID={`drawer-tab-${tab}`}
          />
        ))}
    </>
  );
}

/**
 * Shows the same pages as the icon rail, as rows with words. `open` becomes the row's `onPress`
 * and `badge` turns into a trailing count, while the remaining fields, such as the label and
 * `testID`, pass through unchanged. A page without a badge gets no trailing element.
 */
function TabletPages() {
  const pages = useSidebarPages();
  return pages.map(({ open, badge, ...row }) => (
    <NavigationRow
      key={row.testID}
      {...row}
      onPress={open}
      trailing={badge && <CountBadge {...badge} inRow />}
    />
  ));
}

/**
 * Accepts whatever `RailRow` does, plus an icon name. `leading` comes after the spread, so the
 * icon wins over any `leading` a caller passes. The box around the icon has a fixed width, which
 * lines the labels up with each other.
 */
function NavigationRow({ icon, ...row }: { icon: IconName } & Parameters<typeof RailRow>[0]) {
  const { text } = useUnistyles().theme.colors;
  return (
    <RailRow
      {...row}
      leading={
        <View style={styles.icon}>
          <Icon name={icon} size={16} color={text} />
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Horizontal swipes belong to the phone's drawer.
  list: { flex: 1, _web: { touchAction: 'pan-y' } },
  rows: { gap: 2, paddingHorizontal: ui.space[2], paddingBottom: ui.space[3] },
  space: { height: ui.space[4] },
  search: { paddingHorizontal: ui.space[2], paddingTop: ui.space[1] },
  // As wide as the personas' faces above.
  icon: { width: 17, alignItems: 'center' },
});
