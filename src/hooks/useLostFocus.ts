import { type RefObject, useEffect, useEffectEvent } from 'react';
import { viewElement } from '@/platform/viewElement';
import { lastInputModality } from './useFocusVisible';

/**
 * Calls back when a control within the view is taken away or disabled while it has the keyboard's focus, as the button
 * of an answered question is. No element has the focus then, and keys do nothing.
 */
export function useLostFocus(view: RefObject<unknown>, onLost: () => void): void {
  const reportLost = useEffectEvent(onLost);
  useEffect(() => {
    const frame = viewElement(view.current);
    if (!frame) return;
    let control: Element | null = null;

    const check = () => {
      if (!control || document.activeElement === control) return;
      const isLost = !control.isConnected || control.matches(':disabled');
      release();
      if (isLost && document.activeElement === document.body && lastInputModality() === 'keyboard')
        reportLost();
    };
    // Not every browser fires `focusout` when the focused element is removed.
    const removals = new MutationObserver(check);
    const release = () => {
      control = null;
      removals.disconnect();
    };
    const enter = ({ target }: FocusEvent) => {
      release();
      // The composer isn't watched: it stays while the user types, and much changes around it while text streams in.
      if (!(target instanceof Element) || target.matches('textarea')) return;
      control = target;
      removals.observe(frame, { childList: true, subtree: true });
    };
    // During the event the element is still in the document.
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
