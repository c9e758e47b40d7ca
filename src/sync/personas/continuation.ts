/**
 * What a conversation continues, and what continues it: which of the earlier ones show above its transcript, and which are
 * folded.
 */
import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { rememberEach } from '@/utils/remember';
import { continuedFromChain, splitContinuedFrom } from '../session/continuationChain';
import { storage, useStorage } from '../store/storage';
import type { StorageState } from '../store/types';
import type { WobbaRecord } from './wobbaRecords';
import { useWobbaStore } from './wobbaStore';

/** Both lists begin with the oldest. Everything folded is older than everything stitched. */
export type VisibleContinuation = { folded: readonly string[]; stitched: readonly string[] };

const NO_SEGMENTS: readonly string[] = [];
const NOTHING_CONTINUED: VisibleContinuation = { folded: NO_SEGMENTS, stitched: NO_SEGMENTS };

/** Begins with the oldest. The array keeps its identity while the ids are the same. */
export function useContinuedFrom(sessionId: string | null | undefined): readonly string[] {
  const fallbackChain = useWobbaStore(
    useShallow(({ wobbas }) => wobbas.find((wobba) => wobba.mainThreadId === sessionId)?.continuationChain),
  );
  return useStorage(
    useShallow(({ sessions }) => {
      const chain = sessions.get(sessionId ?? '')?.metadata?.continuationChain;
      const earlier = continuedFromChain({ sessionId, chain, fallbackChain });
      return earlier.length > 0 ? earlier : NO_SEGMENTS;
    }),
  );
}

export function useVisibleContinuation(sessionId: string): VisibleContinuation {
  const earlier = useContinuedFrom(sessionId);
  const foldedCount = useStorage(
    ({ sessions }) =>
      splitContinuedFrom({
        sessionId,
        chain: [...earlier, sessionId],
        visibleFrom: sessions.get(sessionId)?.metadata?.continuationVisibleFrom,
        isFreshEnd: (id) => sessions.get(id)?.metadata?.continuedByKind === 'fresh',
      }).hidden.length,
  );
  // Memoised by hand: the chat list loads the segments again whenever it gets another object.
  return useMemo(
    () =>
      earlier.length === 0
        ? NOTHING_CONTINUED
        : { folded: earlier.slice(0, foldedCount), stitched: earlier.slice(foldedCount) },
    [earlier, foldedCount],
  );
}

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
