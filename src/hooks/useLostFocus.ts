import { type RefObject, useEffect, useEffectEvent } from 'react';
import { FOCUS_LOST } from '@/components/ui/layer/neighbourFocus';
import { viewElement } from '@/platform/viewElement';

/**
 * Calls back when a control within the view is taken away or disabled while it has the keyboard's focus, as the button
 * of an answered question is. If the callback focuses nothing, a removed control's neighbour gets the focus.
 */
export function useLostFocus(view: RefObject<unknown>, onLost: () => void): void {
  const reportLost = useEffectEvent(onLost);
  useEffect(() => {
    const frame = viewElement(view.current);
    const report = () => reportLost();
    frame?.addEventListener(FOCUS_LOST, report);
    return () => frame?.removeEventListener(FOCUS_LOST, report);
  }, [view]);
}
