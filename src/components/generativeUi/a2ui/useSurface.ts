import { useLayoutEffect, useState } from 'react';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import type { A2uiSurface } from './surfaceRule';

/** The current surface. Undefined before it is created and after it was deleted. */
export function useSurface(store: A2uiSurfaceStore, surfaceId: string): A2uiSurface | undefined {
  const [surface, setSurface] = useState(() => store.getSurface(surfaceId));
  // `useSyncExternalStore` subscribes after the first paint, so a surface that its block has just created would appear
  // late.
  useLayoutEffect(() => {
    setSurface(store.getSurface(surfaceId));
    return store.subscribe(surfaceId, setSurface);
  }, [store, surfaceId]);
  return surface;
}
