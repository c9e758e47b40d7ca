/**
 * What kind of thread a session is, and where it may be listed. What the machine itself reports on either comes first.
 */
import type { Session, ThreadVisibility } from '../store/types';

type ThreadFields = Pick<Session, 'active' | 'metadata' | 'ownerSessionId' | 'projection' | 'source'>;

type Places = Omit<ThreadVisibility, 'archived'>;

const NOWHERE: Places = {
  showInHistory: false,
  showInWorkItems: false,
  showInBackgroundRuns: false,
  ephemeral: false,
};

/** Machines may name further kinds; those are listed nowhere. */
const PLACES: ReadonlyMap<string, Places> = new Map([
  ['chat', { ...NOWHERE, showInHistory: true }],
  ['fork_thread', { ...NOWHERE, showInHistory: true }],
  ['scheduled_thread', { ...NOWHERE, showInHistory: true, showInBackgroundRuns: true }],
  ['task_thread', { ...NOWHERE, showInWorkItems: true, showInBackgroundRuns: true }],
  ['workspace_member_thread', { ...NOWHERE, showInBackgroundRuns: true }],
  ['subagent_transcript', { ...NOWHERE, showInBackgroundRuns: true }],
  ['side_chat', { ...NOWHERE, ephemeral: true }],
]);

export function isScheduledThread(session: ThreadFields): boolean {
  return getThreadSurfaceKind(session) === 'scheduled_thread';
}

export function shouldShowThreadInHistory(session: ThreadFields): boolean {
  return getThreadVisibility(session).showInHistory;
}

export function getThreadVisibility(session: ThreadFields): ThreadVisibility {
  const reported = session.projection?.visibility;
  if (reported) return reported;
  return { ...(PLACES.get(getThreadSurfaceKind(session)) ?? NOWHERE), archived: !session.active };
}

/** The agent profile whose work the thread is part of. */
export function getThreadOwnerProfileId({ projection }: Pick<Session, 'projection'>): string | null {
  const surface = projection?.surface;
  const id: unknown = surface && 'ownerProfileId' in surface ? surface.ownerProfileId : null;
  return typeof id === 'string' ? id : null;
}

export function getThreadSurfaceKind(session: ThreadFields): string {
  const reported = session.projection?.surface?.kind;
  if (reported) return reported;
  const flavor = session.metadata?.flavor?.trim().toLowerCase();
  switch (flavor) {
    case 'agent_profile':
      return 'chat';
    case 'task':
      return 'task_thread';
    case 'workspace-member':
      return 'workspace_member_thread';
  }
  if (flavor === 'scheduled-task' || session.source === 'scheduled-task') return 'scheduled_thread';
  return session.ownerSessionId ? 'subagent_transcript' : 'chat';
}
