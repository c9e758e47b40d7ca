import { type RefObject, useLayoutEffect } from 'react';
import { Platform, type View } from 'react-native';
import { viewElement } from '@/platform/viewElement';

// A browser presses the button with the focus again at each repeat of a held Enter. By then it may do something else, such
// as "Resume" after "Pause", or it may be the button of a dialog that the first press has opened.
if (typeof document !== 'undefined') {
  document.addEventListener(
    'keydown',
    (event) => {
      if (event.key === 'Enter' && event.repeat && event.target instanceof HTMLButtonElement) {
        event.preventDefault();
      }
    },
    { capture: true },
  );
}

/**
 * Makes a button inactive without taking the keyboard's focus from it. `Pressable` would set the attribute `disabled`, on
 * which browsers drop the focus, and whoever had pressed the button by a key would start again at the top of the page.
 * The button must ignore presses itself. Returns what `Pressable` gets as `disabled`.
 */
export function useInactiveButton(button: RefObject<View | null>, inactive: boolean): boolean {
  useLayoutEffect(() => {
    if (!inactive) return;
    const element = viewElement(button.current);
    element?.setAttribute('aria-disabled', 'true');
    return () => element?.removeAttribute('aria-disabled');
  }, [button, inactive]);
  return inactive && Platform.OS !== 'web';
}
