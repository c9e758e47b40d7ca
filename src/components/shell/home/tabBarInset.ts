/** What the phone's tab bar takes at the bottom, for the screens inside the tabs. */
import { createContext, use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** The padding that the tabs keep below their content. It includes the safe area, and stays while the keyboard is up. */
export const JsTabBarReserveContext = createContext(0);

/** The height that a tab bar drawn over the content covers. */
export const WobbaTabBarInsetContext = createContext(0);

export function useJsTabBarReserve(): number {
  return use(JsTabBarReserveContext);
}

export function useWobbaTabBarInset(): number {
  return use(WobbaTabBarInsetContext);
}

/** The padding with which the last row of a list clears the tab bar and the safe area, inside the tabs and without them. */
export function useListEndInset(): number {
  const safeArea = useSafeAreaInsets().bottom;
  return Math.max(0, safeArea - useJsTabBarReserve()) + useWobbaTabBarInset();
}
