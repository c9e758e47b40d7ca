import { createContext, use, useLayoutEffect } from 'react';

/** Provided by a message that consists of a single block, and disappears when the block has nothing to show any more. */
export const VanishingContext = createContext<((isGone: boolean) => void) | null>(null);

export function useVanishing(isGone: boolean): void {
  const setGone = use(VanishingContext);
  useLayoutEffect(() => setGone?.(isGone), [setGone, isGone]);
}
