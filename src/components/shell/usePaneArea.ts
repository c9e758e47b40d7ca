/** Keeps the desktop host's browser view exactly over its placeholder element. */

import { useEffect, useState } from 'react';
import { viewElement } from '@/platform/viewElement';
import {
  cefPaneGeometryClearCount,
  registerCefBrowserPaneRemeasure,
  setNativeCefPaneRect,
} from '@/sync/browserPane/paneGeometry';
import { logPane } from '@/sync/browserPane/paneHost';
import { getCefBrowserPaneState, useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { createPanePushQueue } from './panePushQueue';

/** The page around the pane moves for a moment longer, which a `ResizeObserver` doesn't report. */
const SETTLE_MS = 150;
const BURST_MS = [120, 320];

/** Returns the `ref` for the placeholder element. `columnWidth` changes while the user drags the column's edge. */
export function usePaneArea(columnWidth: number, isAtRest: boolean): (node: unknown) => void {
  const sessionId = useCefBrowserPaneStore(({ open, activeSessionId }) => (open ? activeSessionId : null));
  const [area] = useState(createPaneArea);

  useEffect(() => () => area.endBurst(), [area]);

  // A moving column is measured anyway once it has come to rest.
  useEffect(() => registerCefBrowserPaneRemeasure(() => isAtRest && area.remeasure()), [area, isAtRest]);

  useEffect(() => {
    if (sessionId && columnWidth > 0 && isAtRest) return area.track();
  }, [area, sessionId, columnWidth, isAtRest]);

  // The host has hidden its view while the column slid in.
  useEffect(() => {
    if (sessionId && isAtRest) area.burst();
  }, [area, sessionId, isAtRest]);

  return area.attach;
}

function createPaneArea() {
  let element: HTMLElement | null = null;
  let endBurst = () => {};
  const queue = createPanePushQueue({
    element: () => element,
    sessionId: () => getCefBrowserPaneState().activeSessionId,
    clearCount: cefPaneGeometryClearCount,
    send: setNativeCefPaneRect,
  });

  const burst = (): boolean => {
    endBurst();
    const force = () => queue.measure(true);
    if (!force()) return false;
    const frame = requestAnimationFrame(force);
    const timers = BURST_MS.map((delay) => setTimeout(force, delay));
    endBurst = () => {
      cancelAnimationFrame(frame);
      for (const timer of timers) clearTimeout(timer);
    };
    return true;
  };

  return {
    burst,
    endBurst: () => endBurst(),

    attach(node: unknown): void {
      element = viewElement(node);
    },

    remeasure(): void {
      if (burst()) return;
      const { width = 'n/a', height = 'n/a' } = element?.getBoundingClientRect() ?? {};
      logPane(`remeasure requested but pane area is not measurable (el=${!!element} w=${width} h=${height})`);
    },

    track() {
      if (!element) return;
      const measure = () => queue.measure();
      // An observer is called at most once a frame, after the layout.
      const observer = new ResizeObserver(measure);
      const timer = setTimeout(measure, SETTLE_MS);
      observer.observe(element);
      window.addEventListener('resize', measure);
      measure();
      return () => {
        observer.disconnect();
        clearTimeout(timer);
        window.removeEventListener('resize', measure);
        queue.invalidate();
      };
    },
  };
}
