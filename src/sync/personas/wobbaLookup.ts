/** Finds the persona to which a conversation belongs. */
import { directParentIdOf, LINEAGE_HOP_LIMIT } from '../session/conversationLineage';
import type { StorageState } from '../store/types';
import {
  type OpenThreadRef,
  type ThreadsByWobba,
  type WobbaRecord,
  wobbaOwningMainSegment,
} from './wobbaRecords';

/** A persona's own id stands for its main conversation too. */
export function wobbaOfConversation(id: string, wobbas: readonly WobbaRecord[]): WobbaRecord | null {
  return wobbaById(wobbas, id) ?? wobbaOwningMainSegment(wobbas, id);
}

export function wobbaById(wobbas: readonly WobbaRecord[], id: string | null | undefined): WobbaRecord | null {
  return wobbas.find((wobba) => wobba.id === id) ?? null;
}

/** A thread that is found by an alias comes back under its own id. */
export function threadOwnerOfConversation(id: string, threadsByWobba: ThreadsByWobba): OpenThreadRef | null {
  for (const [wobbaId, threads] of threadsByWobba) {
    const thread = threads.find(({ threadId, aliasIds }) => threadId === id || aliasIds?.includes(id));
    if (thread) return { wobbaId, threadId: thread.threadId };
  }
  return null;
}

/** Whoever links to a thread may know its persona before that persona's threads are loaded. */
export function threadOwnerOfTarget(
  id: string,
  { wobbaId, threadId }: Partial<OpenThreadRef>,
  threadsByWobba: ThreadsByWobba,
): OpenThreadRef | null {
  return (
    threadOwnerOfConversation(threadId || id, threadsByWobba) ??
    (wobbaId && threadId ? { wobbaId, threadId } : null)
  );
}

/** The first persona on the way from a conversation up its ancestors. A main conversation is not its own ancestor. */
export function lineageWobbaOf(
  startId: string,
  wobbas: readonly WobbaRecord[],
  threadsByWobba: ThreadsByWobba,
  sessionsById: StorageState['sessions'],
): WobbaRecord | null {
  const visited = new Set<string>();
  let id: string | null = startId;
  while (id && !visited.has(id) && visited.size < LINEAGE_HOP_LIMIT) {
    visited.add(id);
    const ancestor = id === startId ? null : wobbaOfConversation(id, wobbas);
    if (ancestor) return ancestor;
    const owner = threadOwnerOfConversation(id, threadsByWobba);
    if (owner) return wobbaById(wobbas, owner.wobbaId);

    const session = sessionsById.get(id);
    const named =
      wobbaById(wobbas, session?.wobbaId?.trim() || session?.metadata?.wobbaId?.trim()) ??
      wobbaOfConversation(session?.metadata?.liveCallOf?.trim() ?? '', wobbas);
    if (named) return named;
    id = directParentIdOf(session);
  }
  return null;
}

/** Whether the persona list is out of date: one of these conversations belongs to none of its personas. */
export function hasUnknownMount(ids: readonly string[], wobbas: readonly WobbaRecord[]): boolean {
  return ids.some((id) => id && !wobbaOfConversation(id, wobbas));
}
