/** The transcript of one conversation. It fills its parent. */
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import type { Session } from '@/sync/store/types';
import { ChatListBody } from './ChatListBody';
import type { ChatAncestry } from './ChatListHeader';

type ChatListProps = ChatAncestry & { session: Pick<Session, 'id' | 'metadata'> };

/** Hands each value on by itself, so that the rest of a session's changes draws nothing. */
export function ChatList(props: ChatListProps) {
  const { session } = props;
  const metadata = useSessionMetadata(session.id) ?? session.metadata;
  return (
    <ChatListBody
      // Nothing that the list holds is of use for another session.
      key={session.id}
      sessionId={session.id}
      metadata={metadata}
      machineId={metadata?.machineId || session.metadata?.machineId || null}
      parentThreadId={props.parentThreadId}
      forkPointMessageId={props.forkPointMessageId}
      forkPointBoundary={props.forkPointBoundary}
      continuedFromIds={props.continuedFromIds}
      foldedSegmentIds={props.foldedSegmentIds}
    />
  );
}
