/** Reads an open transcript again when its turn has settled: only then is it sure to be whole. */
import { storage } from '../store/storage';
import type { Session, StorageState } from '../store/types';
import { currentLiveSubscriberSessionIds } from '../transcript/loadRules/liveSubscription';

/** Returns the function that ends the watch. */
export function watchSettledSessions(reloadSessionMessages: (sessionId: string) => void): () => void {
  return storage.subscribe(({ sessions }, { sessions: previous }) => {
    if (sessions === previous) return;
    for (const id of sessionsNeedingSettleRefresh(previous, sessions, currentLiveSubscriberSessionIds())) {
      reloadSessionMessages(id);
    }
  });
}

export function sessionsNeedingSettleRefresh(
  previous: StorageState['sessions'],
  next: StorageState['sessions'],
  openSessionIds: readonly string[],
): string[] {
  if (previous === next) return [];
  return openSessionIds.filter((id) => {
    const [before, now] = [previous.get(id), next.get(id)];
    return before !== undefined && now !== undefined && before !== now && hasSettled(before, now);
  });
}

function hasSettled(before: Session, now: Session): boolean {
  const hasNewReply = now.unread && !(before.unread && before.lastReplyTurnId === now.lastReplyTurnId);
  return (before.thinking && !now.thinking) || hasNewReply;
}
