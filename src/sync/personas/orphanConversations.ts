/** Chats on the persona machine that belong to no persona. They are shown under the default one. */
import type { Session, StorageState } from '../store/types';
import { lineageWobbaOf, wobbaOfConversation } from './wobbaLookup';
import type { ThreadsByWobba, WobbaRecord } from './wobbaRecords';

export function isOrphanConversation(
  sessionId: string,
  sessions: StorageState['sessions'],
  wobbas: readonly WobbaRecord[],
  threadsByWobba: ThreadsByWobba,
): boolean {
  const session = sessions.get(sessionId);
  if (wobbas.length === 0 || !session || !isTopLevelChat(session)) return false;
  return (
    !wobbaOfConversation(sessionId, wobbas) && !lineageWobbaOf(sessionId, wobbas, threadsByWobba, sessions)
  );
}

function isTopLevelChat({ projection }: Session): boolean {
  const { surface, lineage, visibility, runtime } = projection ?? {};
  return (
    (surface?.kind ?? 'chat') === 'chat' &&
    ['root', 'legacy'].includes(lineage?.kind ?? 'root') &&
    !visibility?.archived &&
    !visibility?.ephemeral &&
    visibility?.showInHistory !== false &&
    !runtime?.sessionInternal
  );
}
