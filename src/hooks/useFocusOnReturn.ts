import { useEffect, useLayoutEffect, useRef } from 'react';
import { lastInputModality } from './useFocusVisible';

/** Someone who presses Enter twice to leave a page would otherwise open it again with the second press. */
const SECOND_PRESS_MS = 400;

/** When the user comes back to a page by keyboard, moves the focus to the control that led away from it. */
export function useFocusOnReturn(isInFront: boolean): void {
  const opener = useRef<Element | null>(null);
  // A layout effect's cleanup runs before the next page can take the focus.
  useLayoutEffect(() => {
    if (!isInFront || typeof document === 'undefined') return;
    return () => {
      // Whoever leaves again at once has not got the focus back yet.
      if (document.activeElement !== document.body) opener.current = document.activeElement;
    };
  }, [isInFront]);
  useEffect(() => {
    if (!isInFront || typeof document === 'undefined') return;
    const timer = setTimeout(() => {
      const { current: control } = opener;
      // A remaining reference would keep a conversation in memory that the page no longer shows.
      opener.current = null;
      const isFree = document.activeElement === document.body && lastInputModality() === 'keyboard';
      if (isFree && control instanceof HTMLElement) control.focus();
    }, SECOND_PRESS_MS);
    return () => clearTimeout(timer);
  }, [isInFront]);
}
