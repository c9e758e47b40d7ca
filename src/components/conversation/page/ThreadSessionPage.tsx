/** The screen of a conversation: its header, the status strip, and the conversation. */
import { memo, type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { ChatBackdrop } from '@/components/chat/ChatBackdrop';
import {
  MissingSessionState,
  missingSessionTitle,
} from '@/components/navigation/missing/MissingSessionState';
import { useMissingSessionResolver } from '@/components/navigation/missing/useMissingSessionResolver';
import { SESSION_CONTEXT_RAIL_WIDTH } from '@/components/ui/layout/layoutMetrics';
import { Text } from '@/components/ui/Text';
import { GLASS_CONTROL_SIZE } from '@/components/wobba/glassMetrics';
import { WobbaGlassTopInsetContext } from '@/components/wobba/glassTopInset';
import { WINDOW_TITLE } from '@/config/branding';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useGoneSessions } from '@/sync/session/goneSessions';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { useSession } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { DropOverlay } from '../body/BodyControls';
import { ThreadSessionLoaded, type ThreadSessionLoadedProps } from '../body/ThreadSessionLoaded';
import { goBackOrHome } from '../header/goBackOrHome';
import { useSessionTopChrome } from '../header/useSessionTopChrome';
import { ConversationGlassHeader } from './ConversationGlassHeader';
import { ConversationHeaderBar } from './ConversationHeaderBar';
import { PageStatusStrip } from './PageStatusStrip';
import { PluginSlotHost } from './PluginSlotHost';
import { conversationHeaderKind, floatingHeaderInset } from './pageModel';
import { SessionContentFrame } from './SessionContentFrame';
import { useConversationPage } from './useConversationPage';

export type ThreadSessionPageProps = {
  id: string;
  /** "pane" is a tab of the desktop's browser pane, and "drawer" is inside another panel. Neither has a header. */
  presentation?: 'full' | 'pane' | 'drawer';
  onBack?: () => void;
  /** Replaces the back button. */
  headerLeading?: ReactNode;
  /** The persona's name, used if its record isn't loaded. */
  wobbaName?: string;
  /** The reason why nothing can be sent. */
  readOnlyReason?: string;
  /** Shows below the header. */
  statusStrip?: ReactNode;
};

/** Pass the conversation's id as the React key: an instance always belongs to the same conversation. */
export const ThreadSessionPage = memo(function ThreadSessionPage({
  id,
  presentation = 'full',
  onBack = goBackOrHome,
  headerLeading,
  wobbaName,
  readOnlyReason,
  statusStrip,
}: ThreadSessionPageProps) {
  const paneMode = presentation !== 'full';
  const { top } = useSafeAreaInsets();
  const split = useIsTablet();
  const page = useConversationPage(id, { paneMode, wobbaName });
  const [hasRail, setHasRail] = useState(false);
  const [hasFilesOver, setFilesOver] = useState(false);
  const contentRight = hasRail ? SESSION_CONTEXT_RAIL_WIDTH : 0;

  const { metadata, memoryPage } = page;
  const isGone = useGoneSessions().has(id);
  const title = metadata
    ? getSessionName({ metadata })
    : missingSessionTitle(isGone ? 'deleted' : 'resolving');
  usePaneDocumentTitle(presentation === 'pane' ? title || t('i18nWobba.sideChat') : null);

  const headerKind = conversationHeaderKind({
    paneMode,
    isPhoneOnItsSide: useSessionTopChrome(paneMode).showLandscapeBackButton,
    isLoaded: metadata !== null,
    isCompact: page.isCompact,
  });
  const header = { page, leading: headerLeading, onBack };
  return (
    <View style={styles.page} testID={`conversation-${id}`}>
      <ChatBackdrop />
      {headerKind === 'strip' && (
        <>
          <View style={[styles.statusBar, { height: top }]} />
          <View style={[styles.leading, { top: top + ui.space[2] }]}>{headerLeading}</View>
          {/* Names the document, and tells users of a screen reader where they are. Others have no room for it. */}
          <Text role="heading" numberOfLines={1} style={styles.unseen}>
            {page.wobba?.name.trim() || wobbaName?.trim() || title}
          </Text>
        </>
      )}
      {headerKind === 'glass' && (
        <ConversationGlassHeader {...header} title={wobbaName?.trim() || title} contentRight={contentRight} />
      )}
      {headerKind === 'bar' && <ConversationHeaderBar {...header} title={title} hasRail={hasRail} />}
      <SessionContentFrame
        floatingInset={floatingHeaderInset(headerKind, top, split)}
        statusTop={headerKind === 'strip' ? top : 0}
        contentRight={contentRight}
        buttonRight={headerKind === 'strip' && headerLeading ? ui.space[3] + GLASS_CONTROL_SIZE : 0}
        buttonBottom={headerKind === 'strip' ? top + ui.space[2] + ui.control.input : 0}
        status={paneMode ? statusStrip : <PageStatusStrip page={page}>{statusStrip}</PageStatusStrip>}
      >
        {(topInset) => (
          <WobbaGlassTopInsetContext value={topInset}>
            <PageBody
              id={id}
              paneMode={paneMode}
              paneClose={presentation !== 'drawer'}
              onBack={headerLeading ? null : onBack}
              wobbaName={wobbaName}
              readOnlyReason={readOnlyReason}
              onContextRailShown={setHasRail}
              onFilesOver={setFilesOver}
            />
          </WobbaGlassTopInsetContext>
        )}
      </SessionContentFrame>
      {hasFilesOver && <DropOverlay />}
      {page.machineId && memoryPage && (
        <PluginSlotHost
          bound={memoryPage}
          visible={memoryPage.isShown}
          onClose={() => memoryPage.show(false)}
          machineId={page.machineId}
          ownerSessionId={id}
          projectDir={metadata?.path}
        />
      )}
    </View>
  );
});

/** Only the body subscribes to the whole session record, which changes with every turn of the agent. */
function PageBody({ id, ...props }: { id: string } & Omit<ThreadSessionLoadedProps, 'session'>) {
  const session = useSession(id);
  const { view, retry } = useMissingSessionResolver(id, session);
  if (!session) return <MissingSessionState view={view} onRetry={retry} />;
  return <ThreadSessionLoaded {...props} session={session} />;
}

/** Sets the title of the browser pane's tab that shows a conversation. */
function usePaneDocumentTitle(title: string | null): void {
  useEffect(() => {
    if (title === null || typeof document === 'undefined') return;
    document.title = title;
    return () => {
      document.title = WINDOW_TITLE;
    };
  }, [title]);
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, overflow: 'hidden', backgroundColor: theme.colors.chat.backdrop },
  leading: { position: 'absolute', left: ui.space[3], zIndex: 20 },
  unseen: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', color: 'transparent' },
  statusBar: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    zIndex: 1000,
    backgroundColor: theme.colors.header.background,
  },
}));
