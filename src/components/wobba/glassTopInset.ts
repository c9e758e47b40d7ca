/** The height that a page covers at the top of a conversation, so that the first rows can begin below it. */
import { createContext, use } from 'react';

/** Null if the page doesn't set it. The transcript then leaves room for a plain header. */
export const WobbaGlassTopInsetContext = createContext<number | null>(null);

export function useWobbaGlassTopInset(): number | null {
  return use(WobbaGlassTopInsetContext);
}
