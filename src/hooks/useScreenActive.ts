import { useIsFocused } from 'expo-router';
import { createContext, use, useSyncExternalStore } from 'react';
import { isAppActive, watchAppState } from '@/platform/appState';

/** Whether the app's window shows. */
export function useDocumentVisible(): boolean {
  return useSyncExternalStore(watchAppState, isAppActive, () => true);
}

/** True for a screen that stays in use beside a panel, though the router has that in front. */
export const BesidePanelContext = createContext(false);

/** True for a screen that another one hides wholly, though it stays mounted for the way back. */
export const CoveredScreenContext = createContext(false);

export function useScreenCovered(): boolean {
  return use(CoveredScreenContext);
}

/** Whether the user sees and can use the calling screen: no other lies over it. */
export function useScreenInFront(): boolean {
  const focused = useIsFocused();
  return use(BesidePanelContext) || focused;
}

/** Whether the calling screen is in use: it is in front and shows, and so does the app. */
export function useScreenActive(): boolean {
  const inFront = useScreenInFront();
  const covered = useScreenCovered();
  return useDocumentVisible() && inFront && !covered;
}
