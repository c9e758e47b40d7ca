/** From which conversation another one came, and whether it belongs to the family of an agent persona. */
import type { Session, StorageState } from '../store/types';

/** The kind of agent that machines write into the conversations of personas. */
export const WOBBA_AGENT_KIND = 'wobba';

/** How many conversations a walk from child to parent looks at. */
export const LINEAGE_HOP_LIMIT = 16;

type Wobba = { mainThreadId?: string | null; continuationChain?: readonly string[] | null };
type WobbaThread = { threadId: string; aliasIds?: readonly string[] | null };

/** A record that names itself as its parent has another one, or none. */
export function directParentIdOf(
  session:
    | Pick<Session, 'id' | 'metadata' | 'ownerSessionId' | 'parentSessionId' | 'projection'>
    | null
    | undefined,
): string | null {
  if (!session) return null;
  const { id, metadata, ownerSessionId, parentSessionId, projection } = session;
  const parentIds = [
    projection?.lineage?.parentThreadId,
    parentSessionId,
    ownerSessionId,
    projection?.legacy?.ownerSessionId,
    metadata?.parentSessionId,
    metadata?.ownerSessionId,
  ];
  return (
    parentIds.map((parentId) => parentId?.trim()).find((parentId) => parentId && parentId !== id) ?? null
  );
}

export function belongsToWobbaHierarchy(input: {
  sessionId: string | null | undefined;
  /** Given, if only as an empty text, where the conversation is shown under a persona. */
  wobbaName?: string;
  wobbas?: readonly Wobba[];
  /** By the persona's id. */
  threadsByWobba?: ReadonlyMap<string, readonly WobbaThread[]>;
  sessionsById?: StorageState['sessions'];
}): boolean {
  const { sessionId, wobbaName, wobbas = [], threadsByWobba, sessionsById } = input;
  if (wobbaName !== undefined) return true;

  const isMainThread = (id: string) =>
    // A persona without a main thread has the empty string as its id.
    id !== '' && wobbas.some((wobba) => wobba.mainThreadId === id || wobba.continuationChain?.includes(id));
  const isTaskThread = (id: string) =>
    [...(threadsByWobba?.values() ?? [])].some((threads) =>
      threads.some((thread) => thread.threadId === id || thread.aliasIds?.includes(id)),
    );
  const isMember = (id: string) => {
    if (isMainThread(id) || isTaskThread(id)) return true;
    const session = sessionsById?.get(id);
    const { agentKind, wobbaId, liveCallOf } = session?.metadata ?? {};
    return (
      agentKind === WOBBA_AGENT_KIND ||
      Boolean(session?.wobbaId?.trim() || wobbaId?.trim()) ||
      isMainThread(liveCallOf?.trim() ?? '')
    );
  };

  const visited = new Set<string>();
  let id = sessionId?.trim() || null;
  while (id && !visited.has(id) && visited.size < LINEAGE_HOP_LIMIT) {
    if (isMember(id)) return true;
    visited.add(id);
    id = directParentIdOf(sessionsById?.get(id));
  }
  return false;
}
