/** The transcript of one conversation. It fills its parent. */
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import type { Session } from '@/sync/store/types';
import { ChatListBody } from './ChatListBody';
import type { ChatAncestry } from './ChatListHeader';

type ChatListProps = ChatAncestry & { session: Pick<Session, 'id' | 'metadata'> };

/** Passes each value on as a prop of its own, so that other changes of the session cause no render. */
export function ChatList(props: ChatListProps) {
  const { session } = props;
  const metadata = useSessionMetadata(session.id) ?? session.metadata;
  return (
    <ChatListBody
      // None of the list's state is of use for another session.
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
