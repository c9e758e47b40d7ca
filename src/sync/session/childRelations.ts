/** The threads that a conversation has started. */
import type { Session } from '../store/types';

export type ChildRelation = {
  threadId: string;
  title: string;
  status: 'running' | 'done';
  createdAt: number;
  workdir?: string;
};

export type RelationHeaderStatus = { kind: 'running'; count: number; threadIds: string[] };

type ChildFields = Pick<
  Session,
  'id' | 'createdAt' | 'metadata' | 'ownerSessionId' | 'projection' | 'thinking'
>;

/** The newest first. The conversations that this one continues are given as further parents: their children are its own. */
export function childRelations(
  sessions: readonly ChildFields[],
  parentId: string | null | undefined,
  furtherParentIds: readonly string[] = [],
): ChildRelation[] {
  // Without a conversation there are no children, even when further parents are given.
  if (!parentId) return [];
  const parentIds: ReadonlySet<string> = new Set([parentId, ...furtherParentIds]);
  const isChild = (session: ChildFields) => {
    const ownerId = ownerIdOf(session);
    // An empty owner id never matches, even if the parents include an empty one.
    const isOwned = Boolean(ownerId) && parentIds.has(ownerId ?? '');
    // The parents can own each other: when "main" continues "earlier" and is owned by it, "main"
    // must not appear among its own children.
    return isOwned && !parentIds.has(session.id) && !session.projection?.visibility?.archived;
  };
  // The filter makes a new array, so sorting it in place leaves the caller's list as it was.
  return sessions
    .filter(isChild)
    .map(relationOf)
    .sort((a, b) => b.createdAt - a.createdAt);
}

/** Null when none of the threads is at work. */
export function relationHeaderStatus(relations: readonly ChildRelation[]): RelationHeaderStatus | null {
  const threadIds = relations.filter(({ status }) => status === 'running').map(({ threadId }) => threadId);
  return threadIds.length > 0 ? { kind: 'running', count: threadIds.length, threadIds } : null;
}

function ownerIdOf({ projection, ownerSessionId }: ChildFields): string | null | undefined {
  // Only null and undefined are passed over. An empty parentThreadId ends the search, and the
  // session then counts as unowned even with an ownerSessionId.
  return projection?.lineage?.parentThreadId ?? ownerSessionId ?? projection?.legacy?.ownerSessionId;
}

function relationOf({ id, createdAt, metadata, projection, thinking }: ChildFields): ChildRelation {
  // A missing or blank path adds no workdir key to the result at all.
  const workdir = metadata?.path.trim();
  return {
    threadId: id,
    title: projection?.title || metadata?.name || metadata?.summary?.text || id,
    status: thinking ? 'running' : 'done',
    createdAt,
    ...(workdir && { workdir }),
  };
}
