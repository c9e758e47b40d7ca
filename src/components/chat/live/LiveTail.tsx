/** The chat's last row: what the agent does before its words are a message. No other row renders for streamed text. */
import { useCallback } from 'react';
import { View } from 'react-native';
import { useWaitsForUser } from '@/components/decisions/useWaitsForUser';
import { useSessionFiles } from '@/components/files/useSessionFiles';
import { wobbaBubbleFillsColumn } from '@/components/ui/bubble/bubbleWidth';
import { wobbaReplyMarkdown } from '@/sync/personas/texts/replyText';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { useSessionAwaitingTailOutput } from '@/sync/store/sessionHooks';
import { useSessionLiveStreamInterrupted } from '@/sync/store/transcriptHooks';
import { sync } from '@/sync/sync';
import { LIVE_USER_ID_PREFIX } from '@/sync/transcript/live/liveStream';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { useIsCompactDisplay } from '../displayMode';
import { RowBoundary } from '../list/RowBoundary';
import { MessageView } from '../message/MessageView';
import { AssistantThinkingBubble } from './AssistantThinkingBubble';
import { LiveBubble } from './LiveBubble';
import { LiveStreamLine, SingleLineActivity } from './SingleLineActivity';
import { StreamingText } from './StreamingText';
import { PREVIEW_TAIL_CHARS, tailLine } from './streamLines';
import { useStreamUntilSettled } from './WhenSettled';

export function LiveTail({ sessionId, metadata }: { sessionId: string; metadata: Metadata | null }) {
  const stream = useStreamUntilSettled(sessionId);
  const isInterrupted = useSessionLiveStreamInterrupted(sessionId);
  const isAwaited = useSessionAwaitingTailOutput(sessionId);
  const waitsForUser = useWaitsForUser(sessionId);
  const isCompact = useIsCompactDisplay(sessionId);
  const { preview } = useSessionFiles(sessionId);
  // Memoised by hand, since the finished lines render when this changes.
  const sendOption = useCallback(
    ({ title }: { title: string }) =>
      // The message's own bubble shows the user that it failed.
      sync.sendMessage(sessionId, title).catch((error) => {
        frontendLog(`[LiveTail] sending an option failed: ${errorText(error)}`, 'warn');
      }),
    [sessionId],
  );

  if (!stream || !(stream.text || stream.thinking || stream.userTranscript)) {
    return (isAwaited || stream?.active) && !waitsForUser ? <AssistantThinkingBubble /> : null;
  }
  if (isInterrupted) return <LiveStreamLine sessionId={sessionId} />;

  const { text, thinking, userTranscript, active, updatedAt } = stream;
  return (
    <RowBoundary content={stream}>
      <View testID="live-tail">
        {!!userTranscript && (
          <MessageView
            sessionId={sessionId}
            metadata={metadata}
            message={{
              kind: 'user-text',
              id: LIVE_USER_ID_PREFIX + sessionId,
              createdAt: updatedAt - 1,
              text: userTranscript,
            }}
          />
        )}
        {!!thinking && !text && (
          <SingleLineActivity display={tailLine(thinking, PREVIEW_TAIL_CHARS)} isThinking />
        )}
        {!!text && (
          <LiveBubble fill={wobbaBubbleFillsColumn(text)}>
            <StreamingText
              text={text}
              active={active}
              shownOf={isCompact ? wobbaReplyMarkdown : undefined}
              sessionId={sessionId}
              onOptionPress={sendOption}
              onLocalFilePress={preview}
            />
          </LiveBubble>
        )}
      </View>
    </RowBoundary>
  );
}
