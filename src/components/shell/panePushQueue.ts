/** Sends the browser pane's position to the desktop host, one at a time. Outdated positions are skipped. */
import { nativePointsToPhysical } from '@/platform/nativePoints';
import type { PaneRect } from '@/sync/browserPane/paneGeometry';

type PaneElement = {
  isConnected: boolean;
  getBoundingClientRect(): { left: number; top: number; width: number; height: number };
};

type PaneHost = {
  element(): PaneElement | null;
  sessionId(): string | null;
  /** Increases whenever the host has discarded the position. */
  clearCount(): number;
  /** Never rejects. */
  send(rect: PaneRect): Promise<void>;
};

export function createPanePushQueue(host: PaneHost) {
  let last: PaneRect | null = null;
  let pending: { rect: PaneRect; element: PaneElement; sessionId: string | null } | null = null;
  let seenClearCount = 0;
  let isDraining = false;

  async function drain(): Promise<void> {
    isDraining = true;
    while (pending) {
      const { rect, element, sessionId } = pending;
      pending = null;
      const isCurrent = sessionId === host.sessionId() && element === host.element() && element.isConnected;
      if (isCurrent && isSameRect(rectOf(element), rect)) await host.send(rect);
      else last = null;
    }
    isDraining = false;
  }

  return {
    /**
     * Returns false if there is nothing to measure. Without `forced`, a position that was sent already is not
     * sent again.
     */
    measure(forced = false): boolean {
      const element = host.element();
      const rect = element && rectOf(element);
      if (!element || !rect) return false;
      const clearCount = host.clearCount();
      if (!forced && clearCount === seenClearCount && isSameRect(last, rect)) return true;
      seenClearCount = clearCount;
      last = rect;
      pending = { rect, element, sessionId: host.sessionId() };
      if (!isDraining) void drain();
      return true;
    },

    /**
     * Call this when the pane has opened, closed, or changed its session or width: the pending position was
     * measured before that.
     */
    invalidate(): void {
      if (pending) last = null;
      pending = null;
    },
  };
}

function rectOf(element: PaneElement): PaneRect | null {
  const { left, top, width, height } = element.getBoundingClientRect();
  if (width < 1 || height < 1) return null;
  const physical = (points: number) => Math.round(nativePointsToPhysical(points));
  return {
    left: physical(left),
    top: physical(top),
    w: physical(width),
    h: physical(height),
    cssW: Math.round(width),
  };
}

function isSameRect(a: PaneRect | null, b: PaneRect): boolean {
  return a?.left === b.left && a.top === b.top && a.w === b.w && a.h === b.h && a.cssW === b.cssW;
}
