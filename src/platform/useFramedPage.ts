/** Receives the messages of a framed page, and removes the page when it floods the app with them. */
import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { measurePageTraffic } from './pageTraffic';

type FramedPage = {
  window: () => Window | null | undefined;
  /** Returns false when this message caused the page to be removed. */
  admit: (event: MessageEvent) => boolean;
  handle: (event: MessageEvent) => void;
};

type FramedPageEvents = {
  /**
   * Receives messages of the page and of frames within it, and also those of windows that have closed. Messages through
   * a port are only limited once the port is handed to `measure`.
   */
  onMessage: (event: MessageEvent, measure: (port: MessagePort) => void) => void;
  /** Called once the page was removed. */
  onFlood?: () => void;
};

const pages = new Set<FramedPage>();

/** How long messages may still arrive that a page had posted before it was removed. */
const BACKLOG_MS = 5000;
let lastFloodAt = Number.NEGATIVE_INFINITY;

/** Returns true once the page was removed: the view must then draw no frame. */
export function useFramedPage(
  frame: RefObject<HTMLIFrameElement | null>,
  { onMessage, onFlood }: FramedPageEvents,
): boolean {
  const [isTakenDown, setTakenDown] = useState(false);
  const handleMessage = useEffectEvent(onMessage);
  const reportFlood = useEffectEvent(() => onFlood?.());

  // A layout effect, so that the listener is there before the page can post anything.
  useLayoutEffect(() => {
    const isWithinLimit = measurePageTraffic();
    const admit = (event: MessageEvent) => {
      // A browser deserialises a message when its data is first read.
      const start = performance.now();
      const { data } = event;
      if (isWithinLimit(typeof data === 'string' ? data.length : 0, performance.now() - start)) return true;
      lastFloodAt = performance.now();
      // Synchronous, because a usual render would wait behind all messages that are already queued.
      flushSync(() => setTakenDown(true));
      reportFlood();
      return false;
    };
    const measure = (port: MessagePort) =>
      port.addEventListener('message', (event) => {
        if (!admit(event)) port.close();
      });
    const page: FramedPage = {
      window: () => frame.current?.contentWindow,
      admit,
      handle: (event) => handleMessage(event, measure),
    };
    if (pages.size === 0) window.addEventListener('message', receive);
    pages.add(page);
    return () => {
      pages.delete(page);
      if (pages.size === 0) window.removeEventListener('message', receive);
    };
  }, [frame]);
  return isTakenDown;
}

function receive(event: MessageEvent): void {
  if (event.source) {
    const sender = pageOf(event.source);
    if (sender?.admit(event)) sender.handle(event);
  } else if (performance.now() - lastFloodAt > BACKLOG_MS) {
    for (const page of pages) page.handle(event);
  }
}

function pageOf(source: MessageEventSource): FramedPage | undefined {
  if (!('parent' in source)) return;
  // Messages of frames within a page count as the page's own.
  for (let at: Window | null = source; at && at !== at.parent; at = at.parent) {
    for (const page of pages) if (page.window() === at) return page;
  }
}
