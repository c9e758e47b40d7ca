/** A conversation's messages, or what stands in their place while there are none. */
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useShallow } from 'zustand/react/shallow';
import { useVisibleContinuation } from '@/components/chat/compact/continuation';
import { useIsCompactDisplay } from '@/components/chat/compact/displayMode';
import { ChatList } from '@/components/chat/list/ChatList';
import { TopFade, useChatFadeColor } from '@/components/chat/scroll/TopFade';
import { focusComposer } from '@/components/decisions/inlineChoiceComposerStore';
import { Text } from '@/components/ui/Text';
import { getThreadSurfaceKind } from '@/sync/session/threadSurface';
import { useStorage } from '@/sync/store/storage';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { composerOf } from '../composer/composerStore';
import { NewSessionStarter } from '../NewSessionStarter';
import { withChosenPrompt } from '../newSessionSuggestions';
import { RelayErrorBanner } from './TranscriptBanners';
import { TranscriptPlaceholder } from './TranscriptPlaceholder';
import {
  isLoadFailure,
  shouldReloadAfterOnline,
  transcriptPlaceholderKind,
} from './transcriptPlaceholderKind';

const BRANCHED_KINDS: ReadonlySet<string> = new Set(['fork_thread', 'side_chat']);

export function TranscriptArea({
  session,
  offline,
  wobbaName,
}: {
  session: Session;
  offline: boolean;
  wobbaName: string | undefined;
}) {
  const { id } = session;
  const { hasMessages, isLoaded, isSyncing, relayError } = useStorage(
    useShallow(({ sessionMessages }) => {
      const transcript = sessionMessages.get(id);
      return {
        // The newest page may show nothing, and only the list leads to older ones.
        hasMessages:
          !!transcript &&
          (transcript.messages.length > 0 || (transcript.hasOlderMessages && !transcript.isCachePlaceholder)),
        isLoaded: transcript?.isLoaded ?? false,
        isSyncing: transcript?.isSyncing ?? false,
        relayError: transcript?.relayError ?? null,
      };
    }),
  );
  const { stitched, folded } = useVisibleContinuation(id);
  const lineage = BRANCHED_KINDS.has(getThreadSurfaceKind(session)) ? session.projection?.lineage : null;
  const fadeColor = useChatFadeColor();
  const reload = () => sync.loadLatestMessages(id);

  const wasOffline = useRef(offline);
  useEffect(() => {
    if (shouldReloadAfterOnline({ wasOffline: wasOffline.current, offline, isSyncing, relayError })) {
      void sync.loadLatestMessages(id);
    }
    if (offline || !isSyncing) wasOffline.current = offline;
  }, [id, offline, isSyncing, relayError]);

  if (!hasMessages && !lineage?.parentThreadId && stitched.length + folded.length === 0) {
    return (
      <TranscriptPlaceholder
        kind={transcriptPlaceholderKind({ offline, isLoaded, isSyncing, relayError })}
        relayError={relayError}
        onRetry={reload}
        empty={<EmptyConversation sessionId={id} wobbaName={wobbaName} />}
      />
    );
  }
  return (
    <>
      {isLoadFailure(relayError) && !offline && (
        <RelayErrorBanner relayError={relayError} machineId={session.metadata?.machineId} onRetry={reload} />
      )}
      <View style={styles.list}>
        <ChatList
          session={session}
          parentThreadId={lineage?.parentThreadId}
          forkPointMessageId={lineage?.forkPoint?.messageId}
          forkPointBoundary={lineage?.forkPoint?.boundary}
          continuedFromIds={stitched}
          foldedSegmentIds={folded}
        />
        {fadeColor && <TopFade height={ui.space[3]} solid={fadeColor} solidHeight={0} />}
      </View>
    </>
  );
}

/** A persona is asked for things in one's own words; the full display has tasks to begin with. */
function EmptyConversation({ sessionId, wobbaName }: { sessionId: string; wobbaName: string | undefined }) {
  const isCompact = useIsCompactDisplay(sessionId, wobbaName);
  const title = wobbaName ? t('newSessionStarter.wobbaTitle', { name: wobbaName }) : undefined;
  return (
    <View style={styles.empty} testID="empty-conversation">
      {isCompact ? (
        <Text style={styles.invitation}>{title ?? t('newSessionStarter.wobbaNeutralTitle')}</Text>
      ) : (
        <NewSessionStarter
          title={title}
          onSelect={({ prompt }) => {
            const composer = composerOf(sessionId);
            composer.write(withChosenPrompt(prompt, composer.content().text));
            focusComposer(sessionId);
          }}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  list: { flex: 1 },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: ui.space[6] },
  invitation: { ...ui.type.display, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
}));
