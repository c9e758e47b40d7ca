/** What the chat list shows above the conversation's own rows. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useLostFocus } from '@/hooks/useLostFocus';
import { t } from '@/text';
import { SEGMENTS_AT_A_TIME, shownSegments } from './earlierSegments';
import { ContinuationDivider, InheritedHistory } from './InheritedHistory';
import { ListLink, ListNote } from './ListNotes';

/** Where a conversation comes from. */
export type ChatAncestry = {
  /** For a fork or side chat: the thread that it branched from. */
  parentThreadId?: string | null;
  forkPointMessageId?: string | null;
  /** "before" leaves the fork point itself out of the inherited history. */
  forkPointBoundary?: string | null;
  /** The earlier segments that it continues, oldest first. */
  continuedFromIds?: readonly string[] | null;
  /** The segments from before a fresh start, which show only on request. */
  foldedSegmentIds?: readonly string[] | null;
};

type OlderPages = { hasOlderMessages: boolean; isLoadingOlder: boolean; onLoadOlder: () => void };

type ChatListHeaderProps = ChatAncestry &
  OlderPages & { topSpace: number; machineId: string | null; compact: boolean };

export function ChatListHeader(props: ChatListHeaderProps) {
  const { topSpace, machineId, compact, parentThreadId, forkPointMessageId, forkPointBoundary } = props;
  const header = useRef<View>(null);
  // Whoever unfolds by keyboard what is earlier goes on there, not in the composer.
  useLostFocus('keyboard', header, () => {});
  const [segmentCount, setSegmentCount] = useState(SEGMENTS_AT_A_TIME);
  const [isUnfolded, setUnfolded] = useState(false);
  const folded = props.foldedSegmentIds ?? [];
  const lastFoldedId = isUnfolded ? undefined : folded.at(-1);
  const { shown, hiddenCount } = shownSegments(
    [...(isUnfolded ? folded : []), ...(props.continuedFromIds ?? [])],
    segmentCount,
  );
  return (
    <View ref={header} style={{ paddingTop: topSpace }}>
      {hiddenCount > 0 && (
        <ListLink
          text={t('thread.continuationOlder', { count: hiddenCount })}
          onPress={() => setSegmentCount(segmentCount + SEGMENTS_AT_A_TIME)}
        />
      )}
      {lastFoldedId !== undefined && (
        <>
          <ListLink text={t('thread.freshConversationShowEarlier')} onPress={() => setUnfolded(true)} />
          <ContinuationDivider segmentId={lastFoldedId} fresh />
        </>
      )}
      {shown.map((segmentId) => (
        <InheritedHistory
          key={segmentId}
          parentThreadId={segmentId}
          divider={<ContinuationDivider segmentId={segmentId} />}
          machineId={machineId}
          continuation
          compact={compact}
        />
      ))}
      {!!parentThreadId && (
        <InheritedHistory
          key={parentThreadId}
          parentThreadId={parentThreadId}
          forkPointMessageId={forkPointMessageId}
          forkPointBoundary={forkPointBoundary}
          compact={compact}
        />
      )}
      <LoadOlderControl {...props} />
    </View>
  );
}

export function LoadOlderControl({ hasOlderMessages, isLoadingOlder, onLoadOlder }: OlderPages) {
  if (isLoadingOlder) return <ListNote loading />;
  return (
    hasOlderMessages && (
      <ListLink testID="chat-load-older" text={t('chatList.loadOlder')} onPress={onLoadOlder} />
    )
  );
}
