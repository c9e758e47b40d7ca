import { type RefObject, useEffect, useEffectEvent } from 'react';
import { FOCUS_LOST } from '@/components/ui/layer/neighbourFocus';
import { viewElement } from '@/platform/viewElement';
import { type InputModality, lastInputModality } from './useFocusVisible';

/**
 * Calls back when a control is taken away or disabled while it has the keyboard's focus, as the button of an answered
 * question is, and `after` was the last input. If nothing takes the focus after a key, a removed control's neighbour does.
 * @param view what the control is in; null for any place that has no callback of its own
 */
export function useLostFocus(after: InputModality, view: RefObject<unknown> | null, onLost: () => void) {
  const reportLost = useEffectEvent(onLost);
  useEffect(() => {
    const scope = view ? viewElement(view.current) : globalThis.document;
    const report = (event: Event) => {
      if (lastInputModality() !== after) return;
      event.stopPropagation();
      reportLost();
    };
    scope?.addEventListener(FOCUS_LOST, report);
    return () => scope?.removeEventListener(FOCUS_LOST, report);
  }, [after, view]);
}
