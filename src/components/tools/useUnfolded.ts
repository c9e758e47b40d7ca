import { createContext, use, useLayoutEffect, useState } from 'react';

/** The key of the tool card around a view. */
export const ToolCardContext = createContext<string | undefined>(undefined);

/** The counts of the cards on screen, by card and part. */
const unfolded = new Map<string, number>();

/**
 * Counts how many times the user has asked to see more of a part of a tool card. Closing the card resets the count. When
 * groups of steps merge, their cards are mounted anew in another row, and keep it.
 */
export function useUnfolded(part: string): [times: number, setTimes: (times: number) => void] {
  const card = use(ToolCardContext);
  const key = card && `${card}:${part}`;
  const [times, setTimes] = useState(() => (key && unfolded.get(key)) || 0);
  // A layout effect: React runs it after those of the removed row have ended, in the same commit.
  useLayoutEffect(() => {
    if (!key) return;
    unfolded.set(key, times);
    return () => void unfolded.delete(key);
  }, [key, times]);
  return [times, setTimes];
}
