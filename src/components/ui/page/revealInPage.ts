/** Scrolls a settings page to one of its parts. */
import { createContext, type RefObject, use, useEffect, useRef } from 'react';
import type { View } from 'react-native';

export const RevealInPage = createContext<(part: View) => void>(() => {});

/** Returns the ref for the part. The page scrolls to it whenever `isWanted` becomes true. */
export function useRevealInPage(isWanted: boolean): RefObject<View | null> {
  const reveal = use(RevealInPage);
  const part = useRef<View>(null);
  useEffect(() => {
    if (isWanted && part.current) reveal(part.current);
  }, [isWanted, reveal]);
  return part;
}
