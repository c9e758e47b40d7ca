/** Which conversations hold a reply that nobody has seen. */
import type { Session } from '../store/types';

type Marked = Pick<Session, 'unread'> | null | undefined;

export function threadIsUnread(session: Marked): boolean {
  return session?.unread === true;
}

/** The reply up to which a shown conversation is to be marked read; null where none is named, undefined for nothing to do. */
export function markReadRequest(
  session: Pick<Session, 'unread' | 'lastReplyTurnId'> | null | undefined,
): string | null | undefined {
  return session?.unread ? session.lastReplyTurnId : undefined;
}
