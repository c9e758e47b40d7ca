/**
 * Receives the messages of a framed page. Removes the page when it floods the app with them, when it keeps taking the
 * keyboard, and while the user types something secret.
 */
import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { keepFocusOutOf } from './frameFocus';
import { createPageReader } from './pageTraffic';
import { useIsSecretTyped } from './secretTyping';

/** Why a page was removed for good: it has overloaded the app, or kept taking the keyboard while the user typed elsewhere. */
export type StopReason = 'overload' | 'keyboard';

type FramedPage = {
  window: () => Window | null | undefined;
  /** Reads a message. Returns null when it caused the page to be removed. */
  admit: (event: MessageEvent) => { message: unknown } | null;
  handle: (event: MessageEvent, message?: unknown) => void;
};

type FramedPageEvents = {
  /**
   * Receives messages of the page and of frames within it, and also those of windows that have closed, whose `message`
   * is missing. Elsewhere it is the value of the JSON that the page has posted, or its text. Messages through a port are
   * only limited once the port is handed to `measure`.
   */
  onMessage: (event: MessageEvent, message: unknown, measure: (port: MessagePort) => void) => void;
  /** Receives the messages through these ports, read in the same way. */
  onPortMessage?: (message: unknown) => void;
  /** Called once the page was removed for good. */
  onStop?: (reason: StopReason) => void;
};

const pages = new Set<FramedPage>();

/** How long messages may still arrive that a page had posted before it was removed. */
const BACKLOG_MS = 5000;
let lastFloodAt = Number.NEGATIVE_INFINITY;

/**
 * Returns true while the page is removed: the view must then draw no frame. The page needs the scripts of `ownFocus`, whose
 * words the view hands to `frameFocus`.
 */
export function useFramedPage(
  frame: RefObject<HTMLIFrameElement | null>,
  { onMessage, onPortMessage, onStop }: FramedPageEvents,
): boolean {
  const [isTakenDown, setTakenDown] = useState(false);
  const handleMessage = useEffectEvent(onMessage);
  const handlePortMessage = useEffectEvent((message: unknown) => onPortMessage?.(message));
  const reportStop = useEffectEvent((reason: StopReason) => onStop?.(reason));
  const isSecretTyped = useIsSecretTyped();

  // A layout effect, so that the listener is there before the page can post anything.
  useLayoutEffect(() => {
    const read = createPageReader();
    const takeDown = (reason: StopReason) => {
      // Synchronous, because a usual render would wait behind all messages that are already queued.
      flushSync(() => setTakenDown(true));
      reportStop(reason);
    };
    const admit = (event: MessageEvent) => {
      // A browser deserialises a message when its data is first read.
      const admitted = read(() => event.data);
      if (admitted) return admitted;
      lastFloodAt = performance.now();
      takeDown('overload');
      return null;
    };
    const measure = (port: MessagePort) =>
      port.addEventListener('message', (event) => {
        const admitted = admit(event);
        if (admitted) handlePortMessage(admitted.message);
        else port.close();
      });
    const page: FramedPage = {
      window: () => frame.current?.contentWindow,
      admit,
      handle: (event, message) => handleMessage(event, message, measure),
    };
    if (pages.size === 0) {
      window.addEventListener('message', receive);
      window.addEventListener('dragover', refuseDrop);
    }
    pages.add(page);
    const release = keepFocusOutOf(frame, () => takeDown('keyboard'));
    return () => {
      release();
      pages.delete(page);
      if (pages.size > 0) return;
      window.removeEventListener('message', receive);
      window.removeEventListener('dragover', refuseDrop);
    };
  }, [frame]);
  return isTakenDown || isSecretTyped;
}

function receive(event: MessageEvent): void {
  if (event.source) {
    const sender = pageOf(event.source);
    const admitted = sender?.admit(event);
    if (admitted) sender?.handle(event, admitted.message);
  } else if (performance.now() - lastFloodAt > BACKLOG_MS) {
    // A page that the app has removed doesn't count as one that has left its address.
    for (const page of pages) if (page.window()) page.handle(event);
  }
}

/** The browser would open an address that the user drags out of a page and drops where the app has no use for it. */
function refuseDrop(event: DragEvent): void {
  const isText = event.target instanceof Element && event.target.matches(':read-write');
  if (event.defaultPrevented || isText || !event.dataTransfer) return;
  event.preventDefault();
  event.dataTransfer.dropEffect = 'none';
}

function pageOf(source: MessageEventSource): FramedPage | undefined {
  if (!('parent' in source)) return;
  // Messages of frames within a page count as the page's own.
  for (let at: Window | null = source; at && at !== at.parent; at = at.parent) {
    for (const page of pages) if (page.window() === at) return page;
  }
}
