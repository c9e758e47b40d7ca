/*
 * Gives the caller two refs, for the drawer and for the page beside it. On the web, opening starts
 * an effect that makes the page inert and focuses the drawer, and its cleanup undoes both. The
 * effect also runs again when `close` changes identity, so an open drawer needs a stable callback.
 */
import { useEffect, useRef } from 'react';
import type { View } from 'react-native';
import { useCloseOnBack } from '@/hooks/useCloseOnBack';
import { platformName } from '@/platform/runningApp';

/** Lets Back close the open drawer. In a browser, also moves the keyboard focus to it from the pushed page. */
export function useDrawerFocus(open: boolean, close: () => void) {
  const drawerRef = useRef<View>(null);
  const pageRef = useRef<View>(null);
  useCloseOnBack(open ? close : null);
  useEffect(() => {
    if (open && platformName() === 'web') return holdKeys(drawerRef.current, pageRef.current, close);
  }, [open, close]);
  return { drawerRef, pageRef };
}

function holdKeys(drawer: unknown, page: unknown, close: () => void) {
  if (!(drawer instanceof HTMLElement && page instanceof HTMLElement)) return;
  const opener = document.activeElement;
  const onKey = ({ key }: KeyboardEvent) => key === 'Escape' && close();
  page.inert = true;
  drawer.tabIndex = -1;
  drawer.focus({ preventScroll: true });
  drawer.addEventListener('keydown', onKey);
  return () => {
    // Comes before the focus call, since nothing inside an inert page can take focus.
    page.inert = false;
    drawer.removeEventListener('keydown', onKey);
    // Focus that has already moved outside the drawer is left where it is.
    if (drawer.contains(document.activeElement) && opener instanceof HTMLElement)
      opener.focus({ preventScroll: true });
  };
}
