/** How much of a conversation's top its page covers, so that the first rows can begin below that. */
import { createContext, use } from 'react';

/** Null where the page says nothing, and the transcript makes room for a plain header itself. */
export const WobbaGlassTopInsetContext = createContext<number | null>(null);

export function useWobbaGlassTopInset(): number | null {
  return use(WobbaGlassTopInsetContext);
}
