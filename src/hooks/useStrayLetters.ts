import { type RefObject, useEffect, useEffectEvent } from 'react';
import { isStrayLetter, topLayer } from '@/components/ui/layer/layerFocus';
import { viewElement } from '@/platform/viewElement';

/**
 * Calls back when a letter is typed that nothing would take: on a button, such as "Copy" after a click, or while nothing has
 * the focus. If the callback focuses a field, the letter appears there.
 * @param view where the letter is typed; null for any place
 */
export function useStrayLetters(view: RefObject<unknown> | null, onLetter: () => void): void {
  const report = useEffectEvent(onLetter);
  useEffect(() => {
    const scope = view ? viewElement(view.current) : globalThis.document;
    const pass = (event: Event) => {
      if (event instanceof KeyboardEvent && isStrayLetter(event) && !topLayer()) report();
    };
    scope?.addEventListener('keydown', pass);
    return () => scope?.removeEventListener('keydown', pass);
  }, [view]);
}
