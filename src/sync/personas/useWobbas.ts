/** What screens read of the personas. */
import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { enginePort } from '../store/enginePort';
import { useStorage } from '../store/storage';
import { subscribeWobbaThreads } from './wobbaPolls';
import {
  continuedFromSegments,
  isWobbaSession,
  type TouchedWorkspace,
  type WobbaRecord,
  type WobbaThread,
  wobbaOwningMainSegment,
} from './wobbaRecords';
import { useWobbaStore, wobbaMachineIdFromState } from './wobbaStore';

type Id = string | null | undefined;

const NO_THREADS: readonly WobbaThread[] = [];
const NO_WORKSPACES: readonly TouchedWorkspace[] = [];

/** The machine whose personas are shown; empty while none is known. */
export function useWobbaMachineId(): string {
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  return useStorage(wobbaMachineIdFromState);
}

/** Keeps them up to date while both ids are given. */
export function useWobbaThreads(machineId: Id, wobbaId: Id): readonly WobbaThread[] {
  useThreadPoller(machineId, wobbaId);
  return useWobbaStore((state) => state.threadsByWobba.get(wobbaId ?? '') ?? NO_THREADS);
}

/** The folders that a persona has worked in, as its machine reports them. They are loaded with its threads. */
export function useWobbaTouchedWorkspaces(machineId: Id, wobbaId: Id): readonly TouchedWorkspace[] {
  useThreadPoller(machineId, wobbaId);
  return useWobbaStore((state) => state.touchedWorkspacesByWobba.get(wobbaId ?? '') ?? NO_WORKSPACES);
}

function useThreadPoller(machineId: Id, wobbaId: Id): void {
  useEffect(() => {
    if (machineId && wobbaId) return subscribeWobbaThreads(machineId, wobbaId);
  }, [machineId, wobbaId]);
}

export function useWobbaForMainThread(sessionId: Id): WobbaRecord | null {
  return useWobbaStore((state) => wobbaOwningMainSegment(state.wobbas, sessionId));
}

export function useWobbaContinuedFrom(sessionId: Id): readonly string[] {
  return useWobbaStore(useShallow((state) => continuedFromSegments(state.wobbas, sessionId)));
}

/**
 * Whether a conversation is a persona's, also a thread or a call. A caller that has the persona's name knows already.
 */
export function useIsWobbaSession(sessionId: Id, wobbaName?: string | null): boolean {
  const liveCallOf = useStorage(({ sessions }) => sessions.get(sessionId ?? '')?.metadata?.liveCallOf);
  return useWobbaStore(({ wobbas, threadsByWobba }) =>
    isWobbaSession({ sessionId, wobbas, threadsByWobba, wobbaName, liveCallOf }),
  );
}
