/** Determines which windows of the desktop host have no system title bar. */
import { isMacOS, isTauri, isWindowsOS } from '@/utils/tauri';

/** Width of the close, minimise and zoom buttons at the left of a macOS window. */
export const MAC_TRAFFIC_LIGHT_INSET_PT = 104;

export function isMacTauri(): boolean {
  return isTauri() && isMacOS();
}

export function isWindowsTauri(): boolean {
  return isTauri() && isWindowsOS();
}

/** Whether the app's own top bars serve to drag the window. */
export function isFramelessTopBar(): boolean {
  return isWindowsTauri() || isMacTauri();
}
