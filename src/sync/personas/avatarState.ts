/** What a persona's face shows: whether it works, waits for the user or rests, and how it moves. */
import { rememberEach } from '@/utils/remember';
import type { Session } from '../store/types';
import {
  type ThreadsByWobba,
  type WobbaRecord,
  type WobbaThreadStatus,
  wobbaOwningMainSegment,
} from './wobbaRecords';

export type WobbaAvatarState = 'working' | 'waiting' | 'idle';

/** "still" and "tiny" don't move. */
export type WobbaMascotKind = WobbaAvatarState | 'still' | 'tiny';

export type WobbaListIndicator = 'none' | 'static-ring' | 'spinning';

type Sessions = ReadonlyMap<string, Pick<Session, 'id' | 'thinking' | 'projection' | 'ownerSessionId'>>;

export const AVATAR_RING_WIDTH = 1.5;
/** The space between a ring and the mascot. */
export const AVATAR_RING_GAP = 2;
export const WORKING_RING_WIDTH = 1.5;
/** The duration of one turn of the ring. */
export const WORKING_SPIN_MS = 900;
export const WORKING_BOB_MS = 700;

/** Up to this size the mascot is a picture of its own, with little in it. */
const TINY_MASCOT_MAX_SIZE = 18;

export function wobbaAvatarState({
  pendingCards,
  mainThinking,
  threadStatuses,
}: {
  pendingCards: number;
  mainThinking: boolean;
  threadStatuses: readonly WobbaThreadStatus[];
}): WobbaAvatarState {
  if (mainThinking || threadStatuses.includes('running')) return 'working';
  return pendingCards > 0 ? 'waiting' : 'idle';
}

/** @param waiting the conversations whose agents wait for the user. Their turns go on, but no work is done in them. */
export function wobbaMainThinking(
  sessions: Sessions,
  ids: readonly string[],
  waiting: readonly string[] = [],
): boolean {
  return ids.some((id) => id !== '' && sessions.get(id)?.thinking === true && !waiting.includes(id));
}

/** Whether a conversation that was started from one of these is at work. */
export function wobbaChildThinking(
  sessions: Sessions,
  ids: readonly string[],
  waiting: readonly string[] = [],
): boolean {
  return ids.some((id) =>
    childrenAtTurn(sessions)
      .get(id)
      ?.some((child) => !waiting.includes(child)),
  );
}

/** Every row of the sidebar reads this after each change of a session. */
const childrenAtTurn = rememberEach((sessions: Sessions): ReadonlyMap<string, readonly string[]> => {
  const children = new Map<string, string[]>();
  for (const { id, thinking, projection, ownerSessionId } of sessions.values()) {
    const parentId = thinking && (projection?.lineage?.parentThreadId ?? ownerSessionId);
    if (parentId) children.set(parentId, [...(children.get(parentId) ?? []), id]);
  }
  return children;
});

export function wobbaOwningSession(
  wobbas: readonly WobbaRecord[],
  threadsByWobba: ThreadsByWobba,
  sessionId: string | null | undefined,
): WobbaRecord | null {
  if (!sessionId) return null;
  const isThreadOf = ({ id }: WobbaRecord) =>
    threadsByWobba.get(id)?.some(({ threadId }) => threadId === sessionId);
  return wobbaOwningMainSegment(wobbas, sessionId) ?? wobbas.find(isThreadOf) ?? null;
}

export function wobbaListIndicator(state: WobbaAvatarState, reduceMotion: boolean): WobbaListIndicator {
  if (state !== 'working') return 'none';
  return reduceMotion ? 'static-ring' : 'spinning';
}

/** Whether the mascot moves. */
export function wobbaMotionPlan(size: number, still: boolean): boolean {
  return !still && size > TINY_MASCOT_MAX_SIZE;
}

export function wobbaMascotKind(size: number, state: WobbaAvatarState, still: boolean): WobbaMascotKind {
  if (size <= TINY_MASCOT_MAX_SIZE) return 'tiny';
  return wobbaMotionPlan(size, still) ? state : 'still';
}

/** The box of a list's avatar, whose rings surround a mascot of the given size. */
export function avatarGeometry(dot: number) {
  const box = dot + 2 * (AVATAR_RING_GAP + AVATAR_RING_WIDTH);
  return { box, dot, ringInset: 0, dotInset: (box - dot) / 2 };
}
