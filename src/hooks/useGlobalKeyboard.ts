import { useEffect } from 'react';
import { Platform } from 'react-native';

/** Hears every key that is pressed in the window; without a handler, and on phones, nothing is bound. */
export function useGlobalKeyboard(handler: ((event: KeyboardEvent) => void) | null): void {
  useEffect(() => {
    if (!handler || Platform.OS !== 'web') return;
    // On the way down: fields and dialogs keep their keys from rising.
    window.addEventListener('keydown', handler, { capture: true });
    return () => window.removeEventListener('keydown', handler, { capture: true });
  }, [handler]);
}
