/** Chats on the persona machine that belong to no persona. They are shown under the default one. */
import { rememberEach } from '@/utils/remember';
import { directParentIdOf } from '../session/conversationLineage';
import { getSessionName } from '../session/sessionPresentation';
import type { Session, StorageState } from '../store/types';
import { lineageWobbaOf, wobbaOfConversation } from './wobbaLookup';
import type { ThreadsByWobba, WobbaRecord, WobbaThread } from './wobbaRecords';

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

/** The same chats, as the sidebar lists them among the default persona's threads. */
export function selectOrphanConversations(
  machineId: string,
  sessions: StorageState['sessions'],
  wobbas: readonly WobbaRecord[],
  threadsByWobba: ThreadsByWobba,
): WobbaThread[] {
  // This runs at every sign of life of any conversation, so nothing in it may look through all threads for each of them.
  const listed = listedIds(threadsByWobba);
  return [...sessions.values()]
    .filter(
      (session) =>
        session.metadata?.machineId === machineId &&
        !listed.has(session.id) &&
        !listed.has(directParentIdOf(session) ?? '') &&
        isOrphanConversation(session.id, sessions, wobbas, NO_LISTS),
    )
    .map((session) => ({
      threadId: session.id,
      title: getSessionName(session),
      status: session.thinking ? 'running' : session.lastTurnError ? 'failed' : 'done',
      createdAt: session.createdAt,
      workdir: session.metadata?.path,
    }));
}

const NO_LISTS: ThreadsByWobba = new Map();

const listedIds = rememberEach(
  (threadsByWobba: ThreadsByWobba): ReadonlySet<string> =>
    new Set(
      [...threadsByWobba.values()].flat().flatMap(({ threadId, aliasIds = [] }) => [threadId, ...aliasIds]),
    ),
);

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
