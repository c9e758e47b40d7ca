/** The personas on whose main threads a source of messages can be mounted. */
import { useEffect } from 'react';
import { subscribeWobbas } from '@/sync/personas/wobbaPolls';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

export type MountCandidate = {
  wobbaId: string;
  name: string;
  /** Its main thread. */
  sessionId: string;
  isDefault: boolean;
  /** The conversations of its main line, also those that it has continued from. */
  chainSessionIds?: readonly string[];
};

const NO_WOBBAS: readonly WobbaRecord[] = [];

export function useConnectorMountCandidates(machineId: string | undefined): MountCandidate[] {
  useEffect(() => {
    if (machineId) return subscribeWobbas(machineId);
  }, [machineId]);
  // The store may hold another machine's personas, whose conversations this one doesn't have.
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
