/** Receives the messages of a framed page, and removes the page when it keeps taking the keyboard. */
import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { keepFocusOutOf } from './frameFocus';

/** Why a page was removed for good: on phones, one that crashes again and again overloads the app. */
export type StopReason = 'overload' | 'keyboard';

type FramedPageEvents = {
  onMessage: (event: MessageEvent) => void;
  onStop?: (reason: StopReason) => void;
};

/** Returns true once the page is removed: the view must then draw no frame. */
export function useFramedPage(
  frame: RefObject<HTMLIFrameElement | null>,
  { onMessage, onStop }: FramedPageEvents,
): boolean {
  const [isTakenDown, setTakenDown] = useState(false);
  const receive = useEffectEvent((event: MessageEvent) => {
    if (event.source && event.source === frame.current?.contentWindow) onMessage(event);
  });
  const stop = useEffectEvent(() => {
    setTakenDown(true);
    onStop?.('keyboard');
  });
  // A layout effect, so that the listener is there before the page can post anything.
  useLayoutEffect(() => {
    const listen = (event: MessageEvent) => receive(event);
    window.addEventListener('message', listen);
    const release = keepFocusOutOf(
      () => frame.current,
      () => stop(),
    );
    return () => {
      release();
      window.removeEventListener('message', listen);
    };
  }, [frame]);
  return isTakenDown;
}
