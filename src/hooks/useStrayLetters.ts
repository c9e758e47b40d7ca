import { type RefObject, useEffect, useEffectEvent } from 'react';
import { isStrayLetter, topLayer } from '@/components/ui/layer/layerFocus';
import { isVisible } from '@/components/ui/layer/neighbourFocus';
import { viewElement } from '@/platform/viewElement';

/**
 * Calls back when a letter is typed, or text is being pasted, that nothing would take: on a button, such as "Copy" after a
 * click, or while nothing has the focus. If the callback focuses a field, the text appears there.
 * @param view counts only what is typed in the panel around this view; null for any place
 */
export function useStrayLetters(view: RefObject<unknown> | null, onLetter: () => void): void {
  const report = useEffectEvent(onLetter);
  useEffect(() => {
    // After a click beside all controls, the panel itself has the focus.
    const panel = view && viewElement(view.current)?.closest('[tabindex]');
    const scope = panel ?? globalThis.document;
    const pass = (event: Event) => {
      if (event instanceof KeyboardEvent && isStrayLetter(event) && !topLayer() && !showsPassword()) report();
    };
    scope?.addEventListener('keydown', pass);
    return () => scope?.removeEventListener('keydown', pass);
  }, [view]);
}

/** Whoever has pressed beside a password's field, or on its button, may be typing the password. */
function showsPassword(): boolean {
  return [...document.querySelectorAll('input[type=password]')].some(isVisible);
}
