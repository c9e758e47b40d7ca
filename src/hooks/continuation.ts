/**
 * The earlier conversations that a conversation continues: which of them show above its transcript, and which are
 * folded.
 */
import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { continuedFromChain, splitContinuedFrom } from '@/sync/session/continuationChain';
import { useStorage } from '@/sync/store/storage';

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
