/** Keeps the window's corner geometry where the insets of the top bars read it. */
import { useEffect } from 'react';
import { isTauri } from '@/utils/tauri';
import { type SystemCorner, useFramelessLayoutStore } from './framelessLayoutStore';

/** Null also inside the desktop host, which has no command yet that tells it. */
export async function getWindowCornerInsets(): Promise<SystemCorner | null> {
  return null;
}

/** Asks anew whenever the window has another size: it may have come to fill the screen. */
export function useSystemCornerInsetsPublisher(width: number, height: number): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new size is the reason to ask again
  useEffect(() => {
    if (!isTauri()) return;
    let current = true;
    void getWindowCornerInsets().then((corner) => {
      if (current) useFramelessLayoutStore.getState().setSystemCorner(corner);
    });
    return () => {
      current = false;
    };
  }, [width, height]);
}
