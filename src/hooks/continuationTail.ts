import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage, useStorage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { rememberEach } from '@/utils/remember';

/** The conversation that continues this one, or undefined if this one hasn't ended. */
export function useContinuationTail(sessionId: string): string | undefined {
  const ofSession = useStorage(({ sessions }) => tailsOf(sessions).get(sessionId));
  const ofPersona = useWobbaStore(({ wobbas }) => tailOfPersona(wobbas, sessionId));
  return ofSession ?? ofPersona;
}

export function continuationTailFor(sessionId: string): string | undefined {
  return (
    tailsOf(storage.getState().sessions).get(sessionId) ??
    tailOfPersona(useWobbaStore.getState().wobbas, sessionId)
  );
}

function tailOfPersona(wobbas: readonly WobbaRecord[], sessionId: string): string | undefined {
  const owner = wobbas.find(
    (wobba) => wobba.mainThreadId !== sessionId && wobba.continuationChain?.includes(sessionId),
  );
  return owner?.mainThreadId || undefined;
}

/**
 * Every conversation of a chain stores the chain as it was at the time. The longest one ends with the current
 * conversation.
 */
const tailsOf = rememberEach((sessions: StorageState['sessions']) => {
  const chains = [...sessions.values()].map(({ metadata }) => metadata?.continuationChain ?? []);
  const tails = new Map<string, string | undefined>();
  for (const chain of chains.filter(({ length }) => length > 1).sort((a, b) => a.length - b.length)) {
    for (const id of chain.slice(0, -1)) tails.set(id, chain.at(-1));
  }
  return tails;
});
