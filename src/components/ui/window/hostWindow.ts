/** Which windows of the desktop host have no system title bar. */
import { isMacOS, isTauri, isWindowsOS } from '@/utils/tauri';

/** Room at the left for the buttons that close, minimise and zoom a macOS window. */
export const MAC_TRAFFIC_LIGHT_INSET_PT = 104;

export function isMacTauri(): boolean {
  return isTauri() && isMacOS();
}

export function isWindowsTauri(): boolean {
  return isTauri() && isWindowsOS();
}

/** There the app's own top bars are what the user drags the window by. */
export function isFramelessTopBar(): boolean {
  return isWindowsTauri() || isMacTauri();
}
