/** Sends the place of the browser view to the desktop host, and has the window measure that place again. */
import { isTauri } from '@/utils/tauri';
import { quietStore } from '../cache/openStoreOnce';
import { type PaneResize, paneHost } from './paneHost';
import { getCefBrowserPaneState } from './paneStore';

/** In physical pixels, except for `cssW`. */
export type PaneRect = { left: number; top: number; w: number; h: number; cssW: number };

/** The host ignores a place with a lower number than its last one: it comes from a layout before the last clearing. */
let layoutSeq = 0;
const SEQ_KEY = 'layoutSeq';
const withStore = quietStore('pane-layout');
let clearCount = 0;
let remeasure: (() => void) | null = null;
let isRemeasurePending = false;

export function nextCefPaneLayoutSeq(): number {
  // It must also rise over a restart of the window, which the host outlives, even if the clock was set back meanwhile.
  const last = layoutSeq || (withStore((store) => store.getNumber(SEQ_KEY)) ?? 0);
  layoutSeq = Math.max(Date.now() * 1000, last + 1);
  withStore((store) => store.set(SEQ_KEY, layoutSeq));
  return layoutSeq;
}

export function currentCefPaneLayoutSeq(): number {
  return layoutSeq || nextCefPaneLayoutSeq();
}

export function setNativeCefPaneRect({ left, top, w, h, cssW }: PaneRect): Promise<void> {
  const rect = { x: left, y: top, w, h };
  return resize({ width: cssW, rect, layoutSeq: currentCefPaneLayoutSeq() });
}

/** The host shows nothing until it receives a place again. */
export function clearNativeCefPaneRect(width: number): Promise<void> {
  clearCount += 1;
  return resize({ width, clearRect: true, layoutSeq: nextCefPaneLayoutSeq() });
}

/** Rises whenever the host has forgotten the place. */
export function cefPaneGeometryClearCount(): number {
  return clearCount;
}

/** There is one callback at a time. It runs at once when a measurement was requested before. */
export function registerCefBrowserPaneRemeasure(callback: () => void): () => void {
  remeasure = callback;
  if (isRemeasurePending) {
    isRemeasurePending = false;
    callback();
  }
  return () => {
    if (remeasure === callback) remeasure = null;
  };
}

export function requestCefBrowserPaneRemeasure(): void {
  if (remeasure) remeasure();
  else isRemeasurePending = true;
}

export async function relayoutCefBrowserPane(): Promise<void> {
  await clearNativeCefPaneRect(getCefBrowserPaneState().width);
  requestCefBrowserPaneRemeasure();
}

async function resize(place: PaneResize): Promise<void> {
  // A host without a pane has nothing to place.
  if (isTauri()) await paneHost.resize(place).catch(() => {});
}
