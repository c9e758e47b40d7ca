/** The room that the phone's tab bar takes at the bottom of the screens inside the tabs. */
import { createContext, use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { WobbaTab } from './wobbaTabStore';

/**
 * The padding that the tabs keep below their content. It includes the safe area, and doesn't change with the
 * keyboard.
 */
export const JsTabBarReserveContext = createContext(0);

/** The tabs that the drawer lists, since the window is too low for their bar. */
export const TabsInDrawerContext = createContext<{
  tabs: readonly WobbaTab[];
  openTab: (tab: WobbaTab) => void;
} | null>(null);

/** Height of the content that is covered by a tab bar drawn over it. */
export const WobbaTabBarInsetContext = createContext(0);

export function useJsTabBarReserve(): number {
  return use(JsTabBarReserveContext);
}

export function useWobbaTabBarInset(): number {
  return use(WobbaTabBarInsetContext);
}

/**
 * Returns the padding that keeps the last row of a list clear of the tab bar and the safe area, inside and
 * outside the tabs.
 */
export function useListEndInset(): number {
  const safeArea = useSafeAreaInsets().bottom;
  return Math.max(0, safeArea - useJsTabBarReserve()) + useWobbaTabBarInset();
}
