import { type RefObject, useEffect, useRef } from 'react';

/**
 * Whether the view still exists. Ask it when an action ends: its dialog may have been closed meanwhile, and closing it once
 * more would close the one that has opened since.
 */
export function useIsMounted(): RefObject<boolean> {
  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
