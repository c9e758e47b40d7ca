/** The personas of the persona machine, in the sidebar of a wide window and in the drawer of a phone. */
import { router, useGlobalSearchParams, usePathname } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useDecisionDockSync } from '@/attention/useCardSync';
import { navigateToSettings } from '@/components/settings/navigateToSettings';
import { WobbaUpdateNotice } from '@/components/shell/updates/WobbaUpdateNotice';
import { CountBadge } from '@/components/ui/CountBadge';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { useDocumentVisible } from '@/hooks/useScreenActive';
import { useMachineSupportsSessionSearch } from '@/sync/personas/useMachineSupportsSessionSearch';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { sessionHref, workbenchActiveWobbaId } from '@/sync/personas/wobbaRoutes';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useScheduledBadge } from '@/sync/tasks/useScheduledBadge';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { currentRoute } from '@/utils/currentRoute';
import { AccountSettingsBar } from './AccountSettingsBar';
import { DrawerMachineSwitch } from './MachineSelector';
import { RailRow, RailSectionTitle } from './RailRow';
import { navigatePeer } from './runConversationNav';
import { SidebarConversations } from './SidebarConversations';
import { showNewWobbaDialog } from './showNewWobbaDialog';
import { isPageBuilt } from './upcomingPages';
import { useFreshWobbas } from './useFreshWobbas';
import { openConversation } from './useOpenConversation';
import { WobbaRow } from './WobbaRow';

type SidebarProps = {
  /**
   * The drawer adds the account bar, the machine switch and the update notice, and leaves out the
   * rows for scheduled tasks and ideas.
   */
  inDrawer?: boolean;
  /** Called before the sidebar leads to a conversation or a page. */
  onNavigate?: () => void;
};

export function WobbaSidebar({ inDrawer = false, onNavigate }: SidebarProps) {
  // Read once here and handed down, so that the search, the personas and the scheduled tasks are
  // all about the same machine.
  const machineId = useWobbaMachineId();
  useDecisionDockSync();
  useFreshWobbas(machineId, useDocumentVisible());
  return (
    <View style={styles.fill} testID="wobba-sidebar">
      {inDrawer && (
        <>
          <AccountSettingsBar placement="drawer" onNavigate={onNavigate} />
          <DrawerMachineSwitch machineId={machineId} onSwitched={onNavigate} />
        </>
      )}
      <SearchRow machineId={machineId} onNavigate={onNavigate} />
      <SidebarConversations
        inDrawer={inDrawer}
        header={<Personas machineId={machineId} inDrawer={inDrawer} onNavigate={onNavigate} />}
        onNavigate={onNavigate}
      />
    </View>
  );
}

/**
 * An empty `machineId` disables the row that creates a persona, since the dialog is opened for a
 * given machine. The personas already in the store are listed all the same.
 */
function Personas({ machineId, inDrawer, onNavigate }: SidebarProps & { machineId: string }) {
  const wobbas = useWobbaStore((state) => state.wobbas);
  const activeId = useActiveWobbaId();

  // Takes an id and not a record because the dialog for a new persona gets this function too, as
  // its callback. The rows reach it through `openWobba`.
  const open = (id: string) => {
    onNavigate?.();
    openConversation(id);
  };
  const openWobba = ({ id }: WobbaRecord) => open(id);
  return (
    <View style={styles.personas}>
      {inDrawer && <WobbaUpdateNotice />}
      <RailSectionTitle title={t('wobbaUi.mine')} />
      {wobbas.map((wobba) => (
        <WobbaRow key={wobba.id} wobba={wobba} active={wobba.id === activeId} onPress={openWobba} />
      ))}
      <NavigationRow
        icon="add"
        label={t('wobbaUi.new')}
        disabled={!machineId}
        onPress={() => showNewWobbaDialog(machineId, open)}
        testID="new-wobba"
      />
      {isPageBuilt('/skills') && (
        <NavigationRow
          icon="flash-outline"
          label={t('skills.title')}
          onPress={() => router.push('/skills')}
          testID="open-skills"
        />
      )}
      {!inDrawer && isPageBuilt('/settings/scheduled-tasks') && <ScheduledTasksRow machineId={machineId} />}
      {!inDrawer && (
        <NavigationRow
          icon="bulb-outline"
          label={t('wobbaUi.ideas')}
          onPress={() => navigatePeer(router, '/ideas', currentRoute())}
          testID="open-ideas"
        />
      )}
    </View>
  );
}

function SearchRow({ machineId, onNavigate }: { machineId: string; onNavigate?: () => void }) {
  // The hook is called inside the condition, but as the first statement of the component, so it
  // runs in every render. Hooks added later must also stand above this return.
  if (!useMachineSupportsSessionSearch(machineId)) return null;
  const open = () => {
    onNavigate?.();
    router.push('/session/search');
  };
  return (
    <View style={styles.search}>
      <NavigationRow
        icon="search"
        label={t('sessionSearch.entry')}
        onPress={open}
        testID="open-session-search"
      />
    </View>
  );
}

/**
 * A component of its own so that the badge hook runs only where the row is shown, which is outside
 * the drawer and once the page is built.
 */
function ScheduledTasksRow({ machineId }: { machineId: string }) {
  // `attention` decides the look and the wording, while the number shown is `count`. With a count
  // of 3 and an attention of 1 the badge is urgent and labelled '3 attention'; with an attention
  // of 0 it is labelled '3 normal'.
  const { count, attention } = useScheduledBadge(machineId);
  return (
    <NavigationRow
      icon="timer-outline"
      label={t('settingsScheduledTasks.title')}
      trailing={
        <CountBadge
          count={count}
          urgent={attention > 0}
          label={`${count} ${attention > 0 ? 'attention' : 'normal'}`}
        />
      }
      onPress={() => navigateToSettings('scheduled-tasks', { machineId })}
      testID="open-scheduled-tasks"
    />
  );
}

/**
 * Accepts whatever `RailRow` accepts, plus an icon name. The props are spread before `leading` is
 * set, so the icon replaces any `leading` that a caller passes.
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

/** The persona on screen. In a wide window a thread of it that is open has a row of its own. */
function useActiveWobbaId(): string | null {
  const path = usePathname();
  // The sidebar isn't the screen that the parameter belongs to, so it reads the global parameters
  // and not the local ones.
  const { session } = useGlobalSearchParams();
  // The selector returns a plain id or null. A change in the store that leads to the same id
  // therefore gives an equal result, although three parts of the store are read.
  return useWobbaStore(({ wobbas, threadsByWobba, openThread }) => {
    // Away from the home path an open thread means that no persona is marked. Without one, the
    // path alone decides.
    if (path !== '/') return openThread ? null : workbenchActiveWobbaId(path, wobbas, threadsByWobba);
    // On the home path the conversation is named by the `session` parameter. It is turned into a
    // path so that the same lookup serves both cases. A repeated parameter arrives as an array,
    // and like an empty one it counts as missing.
    const ofSession =
      typeof session === 'string' && session
        ? workbenchActiveWobbaId(sessionHref(session), wobbas, threadsByWobba)
        : null;
    // A persona found through `session` is marked even while a thread is open. If none was found,
    // an open thread still prevents the fallback below.
    if (ofSession || openThread) return ofSession;
    // With neither a match nor an open thread, the home path marks the default persona. If no
    // persona is the default, no row is marked.
    return wobbas.find(({ isDefault }) => isDefault)?.id ?? null;
  });
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  personas: { gap: 2 },
  search: { paddingHorizontal: ui.space[2], paddingTop: ui.space[1] },
  // As wide as the personas' faces above.
  icon: { width: 29, alignItems: 'center' },
});
