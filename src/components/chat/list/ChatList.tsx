/** The transcript of one conversation. It fills its parent. */
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import type { Session } from '@/sync/store/types';
import { ChatListBody } from './ChatListBody';
import type { ChatAncestry } from './ChatListHeader';

export function ChatList({
  session,
  ...ancestry
}: ChatAncestry & { session: Pick<Session, 'id' | 'metadata'> }) {
  const metadata = useSessionMetadata(session.id) ?? session.metadata;
  return (
    <ChatListBody
      // Nothing that the list holds is of use for another session.
      key={session.id}
      {...ancestry}
      sessionId={session.id}
      metadata={metadata}
      machineId={metadata?.machineId || session.metadata?.machineId || null}
    />
  );
}
