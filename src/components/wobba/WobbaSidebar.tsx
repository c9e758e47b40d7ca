/** Today a plain list: the machine's personas, and below them all of its other conversations. */
import { useGlobalSearchParams, usePathname } from 'expo-router';
import type { ReactNode } from 'react';
import { FlatList, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { NewConversationButton } from '@/components/shell/home/NewConversationButton';
import { Text } from '@/components/ui/Text';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { shouldShowThreadInHistory } from '@/sync/session/threadSurface';
import { useAllSessions } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { AccountSettingsBar } from './AccountSettingsBar';
import { DrawerMachineSwitch } from './MachineSelector';
import { SidebarRow } from './SidebarRow';
import { openConversation } from './useOpenConversation';
import { WobbaFace } from './WobbaFace';

export function WobbaSidebar({
  inDrawer = false,
  onNavigate,
}: {
  inDrawer?: boolean;
  onNavigate?: () => void;
}) {
  const machineId = useWobbaMachineId();
  const wobbas = useWobbaStore((state) => state.wobbas);
  const threadsByWobba = useWobbaStore((state) => state.threadsByWobba);
  const shownId = useShownConversationId(inDrawer);
  const threadIds = new Set([...threadsByWobba.values()].flat().map(({ threadId }) => threadId));
  const conversations = useAllSessions().filter(
    (session) =>
      session.metadata?.machineId === machineId &&
      (shouldShowThreadInHistory(session) || threadIds.has(session.id)) &&
      !wobbaOfConversation(session.id, wobbas),
  );

  const open = (id: string) => {
    onNavigate?.();
    openConversation(id);
  };

  const personas = (
    <>
      {wobbas.length > 0 && <SectionTitle title={t('wobbaUi.mine')} />}
      {wobbas.map(({ id, name, color, mainThreadId }) => (
        <SidebarRow
          key={id}
          sessionId={mainThreadId}
          title={name}
          leading={<WobbaFace name={name} color={color} size={ui.control.compact} />}
          selected={mainThreadId === shownId}
          onPress={() => open(id)}
        />
      ))}
      {(inDrawer || conversations.length > 0) && (
        <SectionTitle title={t('wobbaUi.threads')}>
          {inDrawer && <NewConversationButton size={22} onNavigate={onNavigate} />}
        </SectionTitle>
      )}
    </>
  );
  return (
    <View style={styles.fill} testID="wobba-sidebar">
      {inDrawer && (
        <>
          <AccountSettingsBar placement="drawer" onNavigate={onNavigate} />
          <DrawerMachineSwitch onSwitched={onNavigate} />
        </>
      )}
      <FlatList
        contentContainerStyle={LIST_PADDING}
        style={styles.list}
        data={conversations}
        extraData={shownId}
        initialNumToRender={20}
        ListHeaderComponent={personas}
        renderItem={({ item }) => (
          <SidebarRow
            sessionId={item.id}
            title={getSessionName(item)}
            selected={item.id === shownId}
            onPress={() => open(item.id)}
          />
        )}
      />
    </View>
  );
}

function useShownConversationId(onPhone: boolean): string | undefined {
  const path = usePathname();
  const { id, threadId, session } = useGlobalSearchParams<{
    id?: string;
    threadId?: string;
    session?: string;
  }>();
  return useWobbaStore(({ wobbas, openThread }) => {
    if (path.startsWith('/session/')) return id;
    if (path !== '/' && !path.startsWith('/wobba/')) return undefined;
    const persona = wobbas.find((wobba) => (path === '/' ? wobba.isDefault : wobba.id === id));
    return threadId || (onPhone && session) || openThread?.threadId || persona?.mainThreadId;
  });
}

function SectionTitle({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text role="heading" aria-level={2} style={styles.sectionTitle}>
        {title}
      </Text>
      {children}
    </View>
  );
}

const LIST_PADDING = { paddingHorizontal: ui.space[2], paddingBottom: ui.space[3], gap: 2 };

const styles = StyleSheet.create((theme) => ({
  fill: { flex: 1 },
  // A swipe across it is the drawer's.
  list: { _web: { touchAction: 'pan-y' } },
  section: {
    minHeight: ui.control.compact,
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: ui.space[3],
    paddingLeft: ui.space[2],
  },
  sectionTitle: { ...ui.type.caption, ...semiBoldText(), flex: 1, color: theme.colors.sidebar.sectionTitle },
}));
