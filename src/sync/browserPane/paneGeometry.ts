/** Tells the desktop host where its browser view belongs. Today nobody clears that place or asks for it again. */
import { invokeDesktopHost } from '@/platform/desktopHost';
import { isTauri } from '@/utils/tauri';

/** In physical pixels, but for `cssW`. */
export type PaneRect = { left: number; top: number; w: number; h: number; cssW: number };

let remeasure: (() => void) | null = null;

/** By `layoutSeq` the host drops a place that a later layout has overtaken. */
export async function setNativeCefPaneRect(
  { left, top, w, h, cssW }: PaneRect,
  layoutSeq: number,
): Promise<void> {
  if (!isTauri()) return;
  const place = { width: cssW, rect: { x: left, y: top, w, h }, layoutSeq };
  // A host without a pane has nothing to place.
  await invokeDesktopHost('browser_metal_pane_resize', place).catch(() => {});
}

export function cefPaneGeometryClearCount(): number {
  return 0;
}

/** There is one at a time. */
export function registerCefBrowserPaneRemeasure(callback: () => void): () => void {
  remeasure = callback;
  return () => {
    if (remeasure === callback) remeasure = null;
  };
}
