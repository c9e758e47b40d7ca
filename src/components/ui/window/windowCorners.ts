/** Publishes the geometry of the window's corners to the store from which the top bars read their insets. */
import { useEffect } from 'react';
import { isTauri } from '@/utils/tauri';
import { type SystemCorner, useFramelessLayoutStore } from './framelessLayoutStore';

/** Returns null inside the desktop host too, since it has no command for it yet. */
export async function getWindowCornerInsets(): Promise<SystemCorner | null> {
  return null;
}

/** Reads the corners again whenever the window's size changes, since it may have come to fill the screen. */
export function useSystemCornerInsetsPublisher(width: number, height: number): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new size is the reason to read them again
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
