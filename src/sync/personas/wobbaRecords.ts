/** The agent personas of a machine, their threads, and which conversation belongs to whom. */

import { plainDataEqual } from '@/utils/plainDataEqual';
import type { MachineTouchedWorkspace, MachineWobba, MachineWobbaThread } from '../ops/wobbas';
import type { Session } from '../store/types';

export type WobbaRecord = MachineWobba;
/** A conversation that a persona has dispatched. */
export type WobbaThread = MachineWobbaThread;
export type WobbaThreadStatus = WobbaThread['status'];
export type TouchedWorkspace = MachineTouchedWorkspace;

/** By the persona's id. */
export type ThreadsByWobba = ReadonlyMap<string, readonly WobbaThread[]>;

/** A thread that a persona's home shows in place, rather than as a screen of its own. */
export type OpenThreadRef = { wobbaId: string; threadId: string };

/** A machine may send a persona without a name. In every language it is then called this. */
export const UNNAMED_WOBBA = 'Wobba';

type SessionId = string | null | undefined;

const NO_SEGMENTS: readonly string[] = [];
const THREAD_FACTS = [
  'thinking',
  'active',
  'lastTurnError',
  'goalStatus',
  // Changes when an agent asks for a permission, and when it has got it.
  'agentStateVersion',
] as const satisfies (keyof Session)[];

/** The persona whose main conversation this is, or was before it was continued. */
export function wobbaOwningMainSegment(
  wobbas: readonly WobbaRecord[],
  sessionId: SessionId,
): WobbaRecord | null {
  if (!sessionId) return null;
  return (
    wobbas.find((wobba) => wobba.mainThreadId === sessionId) ??
    wobbas.find((wobba) => wobba.continuationChain?.includes(sessionId)) ??
    null
  );
}

/** The main conversations that a persona had before this one, oldest first. */
export function continuedFromSegments(
  wobbas: readonly WobbaRecord[],
  sessionId: SessionId,
): readonly string[] {
  if (!sessionId) return NO_SEGMENTS;
  const chain = wobbas.find((wobba) => wobba.mainThreadId === sessionId)?.continuationChain ?? [];
  const position = chain.indexOf(sessionId);
  return position > 0 ? chain.slice(0, position) : NO_SEGMENTS;
}

/** Whether a conversation is a persona's: its main one, a voice call with it, or one of its threads. */
export function isWobbaSession({
  sessionId,
  wobbas,
  threadsByWobba,
  wobbaName,
  liveCallOf,
}: {
  sessionId: SessionId;
  wobbas: readonly WobbaRecord[];
  threadsByWobba: ThreadsByWobba;
  /** A caller that has the persona's name, even an empty one, shows a persona's conversation. */
  wobbaName?: string | null;
  /** The main conversation of which this one is a call. */
  liveCallOf?: string | null;
}): boolean {
  if (typeof wobbaName === 'string') return true;
  if (!sessionId) return false;
  return (
    wobbaOwningMainSegment(wobbas, sessionId) !== null ||
    wobbaOwningMainSegment(wobbas, liveCallOf?.trim()) !== null ||
    [...threadsByWobba.values()].some((threads) => threads.some(({ threadId }) => threadId === sessionId))
  );
}

/** Whether a session came, went, or changed in a way that may change a thread's status, title or place in the list. */
export function mayChangeThreads(
  before: ReadonlyMap<string, Session>,
  after: ReadonlyMap<string, Session>,
): boolean {
  if (before.size !== after.size) return true;
  for (const [id, session] of after) {
    const previous = before.get(id);
    // Most keep their record, and those that don't have often only been read.
    if (previous === session) continue;
    if (previous?.metadata?.name !== session.metadata?.name) return true;
    if (previous?.metadata?.pinned !== session.metadata?.pinned) return true;
    if (!previous || THREAD_FACTS.some((fact) => previous[fact] !== session[fact])) return true;
  }
  return false;
}

export function reuseIfEqual<T>(previous: T | undefined, next: T): T {
  return previous !== undefined && plainDataEqual(previous, next) ? previous : next;
}
