import { useEffect, useRef } from 'react';
import type { View } from 'react-native';
import { closeOnHistoryMove } from '@/components/ui/layer/historyMoves';
import { platformName } from '@/platform/runningApp';

/** In a browser, moves the keyboard focus from the pushed page to the open drawer, which Escape and Back close. */
export function useDrawerFocus(open: boolean, close: () => void) {
  const drawerRef = useRef<View>(null);
  const pageRef = useRef<View>(null);
  useEffect(() => {
    if (open && platformName() === 'web') return holdKeys(drawerRef.current, pageRef.current, close);
  }, [open, close]);
  return { drawerRef, pageRef };
}

function holdKeys(drawer: unknown, page: unknown, close: () => void) {
  if (!(drawer instanceof HTMLElement && page instanceof HTMLElement)) return;
  const opener = document.activeElement;
  const stopWatchingHistory = closeOnHistoryMove(close);
  const onKey = ({ key }: KeyboardEvent) => key === 'Escape' && close();
  page.inert = true;
  drawer.tabIndex = -1;
  drawer.focus({ preventScroll: true });
  drawer.addEventListener('keydown', onKey);
  return () => {
    stopWatchingHistory();
    page.inert = false;
    drawer.removeEventListener('keydown', onKey);
    if (drawer.contains(document.activeElement) && opener instanceof HTMLElement)
      opener.focus({ preventScroll: true });
  };
}
