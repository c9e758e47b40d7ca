/**
 * The conversations of the persona machine besides the personas' main ones, below the sidebar's other content.
 * STAND-IN: a plain list, until a wide window's sidebar groups the threads of each persona by folder.
 */
import { useGlobalSearchParams, usePathname } from 'expo-router';
import { memo, type ReactElement } from 'react';
import { FlatList, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useWobbaBadge } from '@/components/decisions/useWobbaBadge';
import { NewConversationButton } from '@/components/shell/home/NewConversationButton';
import { StatusDot } from '@/components/ui/StatusDot';
import { useSessionUnread } from '@/sync/personas/useUnreadMarks';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { shouldShowThreadInHistory } from '@/sync/session/threadSurface';
import { useAllSessions } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { RailRow, RailSectionTitle, UnreadDot } from './RailRow';
import { openConversation } from './useOpenConversation';
import { WobbaBadgePill } from './WobbaAvatar';

export function SidebarConversations({
  inDrawer,
  header,
  onNavigate,
}: {
  inDrawer: boolean;
  /** Scrolls with them. */
  header: ReactElement;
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
      // Those of a deleted persona.
      !session.projection?.visibility?.archived &&
      (shouldShowThreadInHistory(session) || threadIds.has(session.id)) &&
      !wobbaOfConversation(session.id, wobbas),
  );
  const open = (id: string) => {
    onNavigate?.();
    openConversation(id);
  };
  return (
    <FlatList
      contentContainerStyle={LIST_PADDING}
      style={styles.list}
      data={conversations}
      extraData={shownId}
      initialNumToRender={20}
      ListHeaderComponent={
        <>
          {header}
          {(inDrawer || conversations.length > 0) && (
            <RailSectionTitle title={t('wobbaUi.threads')}>
              {inDrawer && <NewConversationButton size={22} onNavigate={onNavigate} />}
            </RailSectionTitle>
          )}
        </>
      }
      renderItem={({ item }) => (
        <ConversationRow
          id={item.id}
          title={getSessionName(item)}
          active={item.id === shownId}
          onPress={open}
        />
      )}
    />
  );
}

const ConversationRow = memo(function ConversationRow({
  id,
  title,
  active,
  onPress,
}: {
  id: string;
  title: string;
  active: boolean;
  onPress: (id: string) => void;
}) {
  const { status } = useUnistyles().theme.colors;
  const badge = useWobbaBadge(id);
  const isWorking = useStorage(({ sessions }) => sessions.get(id)?.thinking ?? false);
  const hasUnread = useSessionUnread(id);
  return (
    <RailRow
      label={title}
      trailing={
        badge.count > 0 ? (
          <WobbaBadgePill badge={badge} />
        ) : isWorking ? (
          <View testID="row-working">
            <StatusDot size={8} color={status.default} isPulsing />
          </View>
        ) : (
          <UnreadDot hasUnread={hasUnread} />
        )
      }
      active={active}
      emphasised={hasUnread}
      onPress={() => onPress(id)}
      testID={`sidebar-row-${id}`}
    />
  );
});

function useShownConversationId(onPhone: boolean): string | undefined {
  const path = usePathname();
  const { id, threadId, session } = useGlobalSearchParams<{
    id?: string;
    threadId?: string;
    session?: string;
  }>();
  return useWobbaStore(({ openThread }) => {
    if (path.startsWith('/session/')) return id;
    if (path !== '/' && !path.startsWith('/wobba/')) return undefined;
    return threadId || (onPhone && session) || openThread?.threadId;
  });
}

const LIST_PADDING = { paddingHorizontal: ui.space[2], paddingBottom: ui.space[3], gap: 2 };

const styles = StyleSheet.create({
  // A swipe across it is the drawer's.
  list: { _web: { touchAction: 'pan-y' } },
});
