/** Distinguishes focus by keyboard from focus by pointer. Phones only have the latter. */
import { type RefObject, useSyncExternalStore } from 'react';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { createListeners } from '@/utils/listeners';

export type InputModality = 'keyboard' | 'pointer';

let modality: InputModality = 'pointer';
let keyboardFocused: unknown = null;
const listeners = createListeners('keyboard focus');

// Runs as the module loads, because the latest input must be known before the first control renders.
if (typeof document !== 'undefined') followInput();

export function lastInputModality(): InputModality {
  return modality;
}

/** Whether keys may follow the last press. On a phone, a field that takes the focus after a tap would open the soft keyboard. */
export function expectsKeys(): boolean {
  return isDesktopWeb() || modality === 'keyboard';
}

export function useFocusVisible(element: RefObject<unknown>, enabled: boolean): boolean {
  return useSyncExternalStore(
    enabled ? listeners.subscribe : subscribeToNothing,
    () => enabled && keyboardFocused !== null && element.current === keyboardFocused,
    () => false,
  );
}

function followInput(): void {
  const listen = (event: 'keydown' | 'pointerdown' | 'focusin' | 'focusout', react: (event: Event) => void) =>
    document.addEventListener(event, react, { capture: true, passive: true });
  listen('keydown', () => {
    modality = 'keyboard';
  });
  listen('pointerdown', () => {
    modality = 'pointer';
    setKeyboardFocused(null);
  });
  listen('focusin', ({ target }) => setKeyboardFocused(modality === 'keyboard' ? target : null));
  listen('focusout', () => setKeyboardFocused(null));
}

function setKeyboardFocused(element: unknown): void {
  if (element === keyboardFocused) return;
  keyboardFocused = element;
  listeners.emit();
}

function subscribeToNothing(): () => void {
  return () => {};
}
