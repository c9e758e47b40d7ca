import { useEffect } from 'react';
import { Platform } from 'react-native';

/** Calls the handler for every key that is pressed in the window. Does nothing without a handler, and on phones. */
export function useGlobalKeyboard(handler: ((event: KeyboardEvent) => void) | null): void {
  useEffect(() => {
    if (!handler || Platform.OS !== 'web') return;
    // Listens in the capture phase, since fields and dialogs stop the propagation of their keys.
    window.addEventListener('keydown', handler, { capture: true });
    return () => window.removeEventListener('keydown', handler, { capture: true });
  }, [handler]);
}
