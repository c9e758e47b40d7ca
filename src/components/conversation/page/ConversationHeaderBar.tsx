/** The plain header of a conversation, with the actions of its buttons. */
import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChatHeaderView } from '@/components/chat/ChatHeaderView';
import { WobbaPendingEntry } from '@/components/decisions/WobbaPendingEntry';
import { useWobbaAvatarState, useWobbaOwningSession } from '@/components/wobba/useWobbaAvatarState';
import { WobbaMascot } from '@/components/wobba/WobbaMascot';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useIsBrowserPaneOpen } from '@/sync/browserPane/paneStore';
import { hasBrowserPane } from '@/sync/browserPane/paneToggle';
import { getSessionAvatarId } from '@/sync/session/sessionPresentation';
import { ui } from '@/theme/sizeTokens';
import { detailJump } from '../detail/detailSections';
import { setPaneOpen } from '../header/BrowserPaneControls';
import { WobbaProgressAction } from '../header/HeaderActions';
import { WobbaHeaderThreadStatus } from '../header/WobbaHeaderThreadStatus';
import { SessionSourcesPopover } from '../sources/SessionSourcesPopover';
import { conversationSubtitle, mountedSourcesOf } from './pageModel';
import { useConnectorMigration } from './useConnectorMigration';
import type { ConversationPage } from './useConversationPage';

export function ConversationHeaderBar({
  page,
  title,
  leading,
  onBack,
  hasRail,
}: {
  page: ConversationPage;
  title: string;
  /** Replaces the back button. */
  leading?: ReactNode;
  onBack: () => void;
  /** Whether the context rail is open, which shows the pending cards. */
  hasRail: boolean;
}) {
  const { sessionId, metadata, machineId, details, pendingCount, hasMemoryTab, memoryPage } = page;
  const split = useIsTablet();
  const isPaneOpen = useIsBrowserPaneOpen(sessionId);
  const owner = useWobbaOwningSession(sessionId);
  const avatarState = useWobbaAvatarState(owner);
  const sources = mountedSourcesOf(metadata);
  const migrate = useConnectorMigration(machineId, sources[0]);
  const hasPaneButton = page.isLocal && hasBrowserPane() && (split || !page.isCompact);
  const openMemory = () => (hasMemoryTab ? details?.open({ section: 'memory' }) : memoryPage?.show(true));
  return (
    <View style={styles.bar}>
      <ChatHeaderView
        title={title}
        subtitle={conversationSubtitle(metadata, page.isCompact)}
        subtitleContent={
          metadata && (
            <WobbaHeaderThreadStatus
              sessionId={sessionId}
              enabled
              onOpenDetail={(kind) => details?.open(detailJump(kind, 0), { dismissKeyboard: true })}
            />
          )
        }
        leadingContent={leading}
        onBackPress={onBack}
        onTitlePress={hasMemoryTab ? () => details?.open() : undefined}
        avatarId={metadata ? getSessionAvatarId({ id: sessionId, metadata }) : undefined}
        avatarContent={
          owner && <WobbaMascot color={owner.color} size={ui.control.compact} state={avatarState} />
        }
        onAvatarPress={() => (details ? details.open() : router.push(`/session/${sessionId}/info`))}
        isConnected={page.isOnline}
        onMemoryPress={hasMemoryTab || memoryPage ? openMemory : undefined}
        memoryBadge={page.memoryBadge}
        slots={{ sessionId, machineId: machineId ?? null, workdir: metadata?.path }}
        onMigrationPress={migrate}
        sourcesContent={
          machineId && (
            <SessionSourcesPopover
              machineId={machineId}
              sessionId={sessionId}
              mountedSources={sources}
              hasWidePermissions={page.hasWidePermissions}
            />
          )
        }
        onBrowserPress={hasPaneButton ? () => setPaneOpen(sessionId, !isPaneOpen) : undefined}
        browserPaneActive={isPaneOpen}
        rightContent={
          details ? (
            <WobbaProgressAction
              glass={false}
              alert={pendingCount > 0}
              onPress={() => details.open(detailJump('entry', pendingCount), { dismissKeyboard: true })}
            />
          ) : (
            !hasRail && <WobbaPendingEntry sessionId={sessionId} machineId={machineId} />
          )
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { zIndex: 100 },
});
