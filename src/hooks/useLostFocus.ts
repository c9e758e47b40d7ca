import { type RefObject, useEffect, useEffectEvent } from 'react';
import { viewElement } from '@/platform/viewElement';
import { lastInputModality } from './useFocusVisible';

/**
 * Calls back when a control within the view is taken away or disabled while it has the keyboard's focus, as the button of
 * an answered question is. The browser then gives the focus to nothing, and keys do nothing.
 */
export function useLostFocus(view: RefObject<unknown>, onLost: () => void): void {
  const tell = useEffectEvent(onLost);
  useEffect(() => {
    const frame = viewElement(view.current);
    if (!frame) return;
    let control: Element | null = null;

    const check = () => {
      if (!control || document.activeElement === control) return;
      const isLost = !control.isConnected || control.matches(':disabled');
      release();
      if (isLost && document.activeElement === document.body && lastInputModality() === 'keyboard') tell();
    };
    // Not every browser tells that the focus leaves with its element.
    const removals = new MutationObserver(check);
    const release = () => {
      control = null;
      removals.disconnect();
    };
    const enter = ({ target }: FocusEvent) => {
      release();
      // Nobody takes a field away in which the user writes, and much changes around it while text streams in.
      if (!(target instanceof Element) || target.matches('input, textarea')) return;
      control = target;
      removals.observe(frame, { childList: true, subtree: true });
    };
    // While the event is under way, the element still stands in the document.
    const leave = () => queueMicrotask(check);

    frame.addEventListener('focusin', enter);
    frame.addEventListener('focusout', leave);
    return () => {
      release();
      frame.removeEventListener('focusin', enter);
      frame.removeEventListener('focusout', leave);
    };
  }, [view]);
}
