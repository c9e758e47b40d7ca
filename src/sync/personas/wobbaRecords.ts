/** The agent personas of a machine, their threads, and which conversation belongs to whom. */
import type { MachineWobba, MachineWobbaThread } from '../ops/wobbas';
import { plainDataEqual } from '../session/rowEquality';
import type { Session } from '../store/types';

export type WobbaRecord = MachineWobba;
/** A conversation that a persona has dispatched. */
export type WobbaThread = MachineWobbaThread;
export type WobbaThreadStatus = WobbaThread['status'];

/** By the persona's id. */
export type ThreadsByWobba = ReadonlyMap<string, readonly WobbaThread[]>;

/** A thread that a persona's home shows in place, rather than as a screen of its own. */
export type OpenThreadRef = { wobbaId: string; threadId: string };

type SessionId = string | null | undefined;

const NO_SEGMENTS: readonly string[] = [];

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

/** Changes whenever a session comes, goes, or changes in a way that may change the status of a thread. */
export function wobbaThreadsFingerprint(sessions: ReadonlyMap<string, Session>): string {
  const flags = (...values: boolean[]) => values.map((value) => (value ? '1' : '0')).join('');
  return [...sessions.values()]
    .map(
      ({ id, thinking, active, lastTurnError, goalStatus }) =>
        `${id}:${flags(thinking, active, lastTurnError)}${goalStatus ?? ''}`,
    )
    .sort()
    .join('|');
}

export function reuseIfEqual<T>(previous: T | undefined, next: T): T {
  return previous !== undefined && plainDataEqual(previous, next) ? previous : next;
}
