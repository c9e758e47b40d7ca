/** Which conversations hold a reply that nobody has seen. */
import type { Session, StorageState } from '../store/types';

type Marked = Pick<Session, 'unread'> | null | undefined;

/** No id contains it. */
const SEPARATOR = '\0';

export function threadIsUnread(session: Marked): boolean {
  return session?.unread === true;
}

/** Identifies a group of conversations. It is a string, so that an unchanged group renders no view again. */
export function groupUnreadKey(ids: readonly string[]): string {
  return ids.join(SEPARATOR);
}

export function sectionUnreadKey(
  sections: readonly { threads: readonly { id: string }[] }[],
  extra: readonly { id: string }[] = [],
): string {
  return groupUnreadKey([...sections.flatMap(({ threads }) => threads), ...extra].map(({ id }) => id));
}

export function selectGroupUnread({ sessions }: Pick<StorageState, 'sessions'>, key: string): boolean {
  return key !== '' && key.split(SEPARATOR).some((id) => threadIsUnread(sessions.get(id)));
}

/** The reply up to which a shown conversation is to be marked read; null where none is named, undefined for nothing to do. */
export function markReadRequest(
  session: Pick<Session, 'unread' | 'lastReplyTurnId'> | null | undefined,
): string | null | undefined {
  return session?.unread ? session.lastReplyTurnId : undefined;
}
