/** The messages of a conversation, or a placeholder while there are none. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChatList } from '@/components/chat/list/ChatList';
import { TopFade, useChatFadeColor } from '@/components/chat/scroll/TopFade';
import { useOrchestrationFlow } from '@/components/tasks/flow/useOrchestrationFlow';
import { useWobbaGlassTopInset, WobbaGlassTopInsetContext } from '@/components/wobba/glassTopInset';
import { useMachinePresence } from '@/hooks/useOutage';
import { getThreadOwnerProfileId } from '@/sync/session/threadSurface';
import type { Session } from '@/sync/store/types';
import { isLoadFailure } from '@/sync/transcript/loadRules/transcriptPlaceholderKind';
import { ui } from '@/theme/sizeTokens';
import { useSessionTopChrome } from '../header/useSessionTopChrome';
import { CliUpdateNotice, useNeedsCliUpdate } from './CliUpdateNotice';
import { OrchestrationFlowHeader, RelayErrorBanner } from './TranscriptBanners';
import { TranscriptPlaceholder } from './TranscriptPlaceholder';
import type { TranscriptView } from './useTranscriptView';

export function TranscriptArea({ session, transcript }: { session: Session; transcript: TranscriptView }) {
  const { shows, relayError, reload } = transcript;
  if (shows === 'list') return <TranscriptList session={session} transcript={transcript} />;
  return <TranscriptPlaceholder kind={shows} relayError={relayError} onRetry={reload} />;
}

function TranscriptList({ session, transcript }: { session: Session; transcript: TranscriptView }) {
  const { continuation, lineage, relayError, isOffline, reload } = transcript;
  const machineId = session.metadata?.machineId;
  const glassInset = useWobbaGlassTopInset() ?? 0;
  const fadeColor = useChatFadeColor();
  const { showSessionHeader } = useSessionTopChrome(false);
  const { flow } = useOrchestrationFlow({ machineId, profileId: getThreadOwnerProfileId(session) });
  // In an outage, the connection's card says it already, and would cover the banner.
  const isOutOfReach = useMachinePresence(machineId) === 'unknown';
  const isOutdated = isLoadFailure(relayError) && !isOffline && !isOutOfReach;
  const needsUpdate = useNeedsCliUpdate(session.metadata) && showSessionHeader;
  const hasBanner = isOutdated || needsUpdate || !!flow;
  return (
    <>
      {hasBanner && (
        <View style={{ paddingTop: glassInset }}>
          {isOutdated ? (
            <RelayErrorBanner relayError={relayError} machineId={machineId} onRetry={reload} />
          ) : (
            needsUpdate && <CliUpdateNotice metadata={session.metadata} />
          )}
          {flow && <OrchestrationFlowHeader flow={flow} />}
        </View>
      )}
      <View style={styles.list}>
        {/* With banners, the list starts below them. Otherwise it reaches up behind a glass header. */}
        <WobbaGlassTopInsetContext value={hasBanner ? 0 : glassInset}>
          <ChatList
            session={session}
            parentThreadId={lineage?.parentThreadId}
            forkPointMessageId={lineage?.forkPoint?.messageId}
            forkPointBoundary={lineage?.forkPoint?.boundary}
            continuedFromIds={continuation.stitched}
            foldedSegmentIds={continuation.folded}
          />
        </WobbaGlassTopInsetContext>
        {fadeColor && (!glassInset || !showSessionHeader) && (
          <TopFade height={ui.space[3]} solid={fadeColor} solidHeight={0} />
        )}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
});
