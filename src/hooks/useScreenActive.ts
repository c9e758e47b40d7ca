import { useIsFocused } from 'expo-router';
import { useSyncExternalStore } from 'react';
import { isAppActive, watchAppState } from '@/platform/appState';

/** Whether the app's window shows. */
export function useDocumentVisible(): boolean {
  return useSyncExternalStore(watchAppState, isAppActive, () => true);
}

/** Whether the calling screen is the one in use: no other lies over it, and the app is in front. */
export function useScreenActive(): boolean {
  const focused = useIsFocused();
  return useDocumentVisible() && focused;
}
