/** What the phone's tab bar takes at the bottom, for the screens inside the tabs. */
import { createContext, use } from 'react';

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
