/** The personas on whose main threads a source of messages can be mounted. */
import { useEffect } from 'react';
import { subscribeWobbas } from '@/sync/personas/wobbaPolls';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

export type MountCandidate = {
  wobbaId: string;
  name: string;
  /** The persona's main thread. */
  sessionId: string;
  isDefault: boolean;
  /** The main thread with the earlier conversations that it continues. */
  chainSessionIds?: readonly string[];
};

const NO_WOBBAS: readonly WobbaRecord[] = [];

export function useConnectorMountCandidates(machineId: string | undefined): MountCandidate[] {
  useEffect(() => {
    if (machineId) return subscribeWobbas(machineId);
  }, [machineId]);
  // The store may contain another machine's personas, whose conversations don't exist on this one.
  const wobbas = useWobbaStore((state) => (state.machineId === machineId ? state.wobbas : NO_WOBBAS));
  return wobbas.flatMap(({ id, name, mainThreadId, isDefault, continuationChain }) =>
    mainThreadId
      ? { wobbaId: id, name, sessionId: mainThreadId, isDefault, chainSessionIds: continuationChain }
      : [],
  );
}

export function isCandidateMounted(
  { sessionId, chainSessionIds }: Pick<MountCandidate, 'sessionId' | 'chainSessionIds'>,
  mountedOn: string | undefined,
): boolean {
  return !!mountedOn && (sessionId === mountedOn || !!chainSessionIds?.includes(mountedOn));
}
