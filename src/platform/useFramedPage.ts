/** Hears the page in a frame, and takes it down when it floods the app with messages. */
import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { measurePageTraffic } from './pageTraffic';

type FramedPage = {
  window: () => Window | null | undefined;
  /** False when the page has been taken down for this message. */
  admit: (event: MessageEvent) => boolean;
  hear: (event: MessageEvent) => void;
};

type FramedPageEvents = {
  /**
   * Gets what the page posts, or a frame within it, and also what comes from windows that are no more. What the page will
   * say through a port counts only when that is handed to `measure`.
   */
  hear: (event: MessageEvent, measure: (port: MessagePort) => void) => void;
  /** The page is gone from the view. */
  onFlood?: () => void;
};

const pages = new Set<FramedPage>();

/** For so long, what a page had posted before it was taken down may still arrive. */
const BACKLOG_MS = 5000;
let lastFloodAt = Number.NEGATIVE_INFINITY;

/** True once the page was taken down: the view must then draw no frame. */
export function useFramedPage(
  frame: RefObject<HTMLIFrameElement | null>,
  { hear, onFlood }: FramedPageEvents,
): boolean {
  const [isTakenDown, setTakenDown] = useState(false);
  const hearPage = useEffectEvent(hear);
  const reportFlood = useEffectEvent(() => onFlood?.());

  // Before the page can post anything.
  useLayoutEffect(() => {
    const isWithinLimit = measurePageTraffic();
    const admit = (event: MessageEvent) => {
      // A browser reads a message when its data is first asked for.
      const start = performance.now();
      const { data } = event;
      if (isWithinLimit(typeof data === 'string' ? data.length : 0, performance.now() - start)) return true;
      lastFloodAt = performance.now();
      // At once: a usual render would wait behind all that the page has posted already.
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
      hear: (event) => hearPage(event, measure),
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
    if (sender?.admit(event)) sender.hear(event);
  } else if (performance.now() - lastFloodAt > BACKLOG_MS) {
    for (const page of pages) page.hear(event);
  }
}

function pageOf(source: MessageEventSource): FramedPage | undefined {
  if (!('parent' in source)) return;
  // A page answers for the frames within it.
  for (let at: Window | null = source; at && at !== at.parent; at = at.parent) {
    for (const page of pages) if (page.window() === at) return page;
  }
}
