/** The earlier conversations that one continues: which of them stand above its transcript, and which stay folded. */
import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { continuedFromChain, splitContinuedFrom } from '@/sync/session/continuationChain';
import { useStorage } from '@/sync/store/storage';

/** Both the oldest first; all that is folded comes before all that is stitched. */
export type VisibleContinuation = { folded: readonly string[]; stitched: readonly string[] };

const NO_SEGMENTS: readonly string[] = [];
const NOTHING_CONTINUED: VisibleContinuation = { folded: NO_SEGMENTS, stitched: NO_SEGMENTS };

/** The oldest first. The list stays the same while its ids do. */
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
  // By hand: the chat list loads the segments anew whenever it gets another record.
  return useMemo(
    () =>
      earlier.length === 0
        ? NOTHING_CONTINUED
        : { folded: earlier.slice(0, foldedCount), stitched: earlier.slice(foldedCount) },
    [earlier, foldedCount],
  );
}
