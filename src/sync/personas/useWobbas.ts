/** What screens read of the personas. */
import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { enginePort } from '../store/enginePort';
import { useStorage } from '../store/storage';
import {
  continuedFromSegments,
  type WobbaRecord,
  type WobbaThread,
  wobbaOwningMainSegment,
} from './wobbaRecords';
import { useWobbaStore, wobbaMachineIdFromState } from './wobbaStore';
import { subscribeWobbaThreads } from './wobbaThreadPoller';

type Id = string | null | undefined;

const NO_THREADS: readonly WobbaThread[] = [];

/** The machine whose personas are shown; empty while it can't be told. */
export function useWobbaMachineId(): string {
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  return useStorage(wobbaMachineIdFromState);
}

/** Keeps them up to date while both ids are given. */
export function useWobbaThreads(machineId: Id, wobbaId: Id): readonly WobbaThread[] {
  useEffect(() => {
    if (machineId && wobbaId) return subscribeWobbaThreads(machineId, wobbaId);
  }, [machineId, wobbaId]);
  return useWobbaStore((state) => state.threadsByWobba.get(wobbaId ?? '') ?? NO_THREADS);
}

export function useWobbaForMainThread(sessionId: Id): WobbaRecord | null {
  return useWobbaStore((state) => wobbaOwningMainSegment(state.wobbas, sessionId));
}

export function useWobbaContinuedFrom(sessionId: Id): readonly string[] {
  return useWobbaStore(useShallow((state) => continuedFromSegments(state.wobbas, sessionId)));
}
