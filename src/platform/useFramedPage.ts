/** Receives the messages of a framed page, and removes the page when it takes the keyboard. */
import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { randomUUID } from '@/utils/randomUUID';
import { keepFocusOutOf, noteFrameWord } from './frameFocus';
import { PAGE_WORDS, type PageWord } from './pageScript';

/** Why a page was removed for good: on phones, one that crashes again and again overloads the app. */
export type StopReason = 'overload' | 'keyboard';

type FramedPageEvents = {
  /** Receives what the page itself posts. */
  onMessage: (event: MessageEvent) => void;
  /** Receives what the page's first script reports. */
  onWord?: (word: PageWord) => void;
  onStop?: (reason: StopReason) => void;
};

/** The page must begin with `pageScript(key)`. Once it is stopped, the view must draw no frame. */
export function useFramedPage(
  frame: RefObject<HTMLIFrameElement | null>,
  { onMessage, onWord, onStop }: FramedPageEvents,
): { key: string; isStopped: boolean } {
  const [key] = useState(randomUUID);
  const [isStopped, setStopped] = useState(false);
  const receive = useEffectEvent((event: MessageEvent) => {
    // The window that has sent a page's last word no longer exists, so its words are known by the key.
    const word = PAGE_WORDS.find((known) => event.data === key + known);
    if (word) {
      if (frame.current) noteFrameWord(frame.current, word);
      onWord?.(word);
    } else if (event.source && event.source === frame.current?.contentWindow) onMessage(event);
  });
  const stop = useEffectEvent(() => {
    setStopped(true);
    onStop?.('keyboard');
  });
  // A layout effect, so that the listener is there before the page can post anything.
  useLayoutEffect(() => {
    const listen = (event: MessageEvent) => receive(event);
    window.addEventListener('message', listen);
    const release = keepFocusOutOf({ frame, stop: () => stop() });
    return () => {
      release();
      window.removeEventListener('message', listen);
    };
  }, [frame]);
  return { key, isStopped };
}
