import { type RefObject, useEffect, useEffectEvent } from 'react';
import { FOCUS_LOST } from '@/components/ui/layer/neighbourFocus';
import { viewElement } from '@/platform/viewElement';
import { lastInputModality } from './useFocusVisible';

/**
 * Calls back when a control within the view is taken away or disabled while it has the keyboard's focus, as the button
 * of an answered question is, and when a letter is typed on one that was left in place but is off. If the callback
 * focuses nothing, a removed control's neighbour gets the focus.
 * @param takesClicks also calls back for a control elsewhere in the window that was taken away by a click, such as the row
 * of an archived thread
 */
export function useLostFocus(view: RefObject<unknown>, onLost: () => void, takesClicks = false): void {
  const reportLost = useEffectEvent(onLost);
  useEffect(() => {
    const frame = viewElement(view.current);
    const listening = new AbortController();
    const listen = { signal: listening.signal };
    const report = (event: Event) => {
      // After a click the user goes on writing, which is for the view around this one.
      if (lastInputModality() === 'keyboard') event.stopPropagation();
      reportLost();
    };
    const passLetter = ({ key, target, ctrlKey, metaKey }: KeyboardEvent) => {
      const isOff = target instanceof Element && target.ariaDisabled === 'true';
      if (isOff && /^\S$/.test(key) && !ctrlKey && !metaKey) reportLost();
    };
    const reportClick = () => {
      if (lastInputModality() === 'pointer' && document.activeElement === document.body) reportLost();
    };
    frame?.addEventListener(FOCUS_LOST, report, listen);
    if (takesClicks) frame?.ownerDocument.addEventListener(FOCUS_LOST, reportClick, listen);
    frame?.addEventListener('keydown', passLetter, listen);
    return () => listening.abort();
  }, [view, takesClicks]);
}
