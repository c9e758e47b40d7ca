/** The conversations that one conversation continues, and how many of them are shown above it. */

type Chain = readonly string[] | null | undefined;

export type ContinuationInput = {
  sessionId: string | null | undefined;
  /** The conversation's own list, the oldest first. */
  chain?: Chain;
  /** The persona's list, for its main thread. */
  fallbackChain?: Chain;
};

export function continuedFromChain({ sessionId, chain, fallbackChain }: ContinuationInput): string[] {
  if (!sessionId) return [];
  for (const ids of [chain, fallbackChain]) {
    const position = ids?.indexOf(sessionId) ?? -1;
    if (ids && position > 0) return ids.slice(0, position);
  }
  return [];
}

/** What lies before a fresh start stays hidden, whatever else is to be shown. */
export function splitContinuedFrom(
  input: ContinuationInput & {
    /** The first conversation to show; the session itself when none is. */
    visibleFrom?: string | null;
    /** Whether the next conversation after this one began afresh. */
    isFreshEnd?: (id: string) => boolean;
  },
): { hidden: string[]; visible: string[] } {
  const { sessionId, visibleFrom, isFreshEnd = () => false } = input;
  const earlier = continuedFromChain(input);
  const from = visibleFrom === sessionId ? earlier.length : earlier.indexOf(visibleFrom ?? '');
  const start = Math.max(from, earlier.findLastIndex(isFreshEnd) + 1, 0);
  return { hidden: earlier.slice(0, start), visible: earlier.slice(start) };
}
