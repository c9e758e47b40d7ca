/** The insets that keep a bar at the top of the window clear of the window's controls and rounded corners. */
import { useShallow } from 'zustand/react/shallow';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { type SystemCorner, useFramelessLayoutStore } from './framelessLayoutStore';
import { isMacTauri, isWindowsTauri, MAC_TRAFFIC_LIGHT_INSET_PT } from './hostWindow';

/** Width of the three caption buttons of a Windows window. */
export const WINDOWS_CAPTION_WIDTH = 138;
const SIDEBAR_TOGGLE_WIDTH = 52;

type WindowControlsPlace = {
  isStackShell: boolean;
  /** Whether the bar touches the window's left edge. */
  atWindowLeft: boolean;
  atWindowRight: boolean;
  isMac: boolean;
  isWindows: boolean;
  sidebarToggleAtLeft: boolean;
  systemCorner: SystemCorner | null;
};

export type WindowControlInsets = { paddingLeft: number; paddingRight: number };

export function resolveWindowControlInsets(place: WindowControlsPlace): WindowControlInsets {
  const corner = systemCornerReserve(place.systemCorner);
  const atLeft = place.atWindowLeft;
  const atRight = place.atWindowRight;
  return {
    paddingLeft: Math.max(
      place.isMac && atLeft && !place.isStackShell ? MAC_TRAFFIC_LIGHT_INSET_PT : 0,
      atLeft ? corner.left : 0,
      place.sidebarToggleAtLeft ? SIDEBAR_TOGGLE_WIDTH : 0,
    ),
    paddingRight: Math.max(
      place.isWindows && atRight && !place.isStackShell ? WINDOWS_CAPTION_WIDTH : 0,
      atRight ? corner.right : 0,
    ),
  };
}

export function systemCornerReserve(corner: SystemCorner | null): { left: number; right: number } {
  if (!corner || corner.fillsScreen) return { left: 0, right: 0 };
  return {
    left: Math.max(0, corner.cornerLeft - corner.safeLeft),
    right: Math.max(0, corner.cornerRight - corner.safeRight),
  };
}

/** A bar that knows which window edges it touches passes them. Any other bar lies in the content column. */
export function useWindowControlInsets(
  bar: { atWindowLeft?: boolean; atWindowRight?: boolean } = {},
): WindowControlInsets {
  const isStackShell = !useIsTablet();
  return useFramelessLayoutStore(
    useShallow((content) =>
      resolveWindowControlInsets({
        isStackShell,
        atWindowLeft: bar.atWindowLeft ?? content.contentAtWindowLeft,
        atWindowRight: bar.atWindowRight ?? content.contentAtWindowRight,
        isMac: isMacTauri(),
        isWindows: isWindowsTauri(),
        sidebarToggleAtLeft: bar.atWindowLeft === undefined && content.sidebarToggleAtContentLeft,
        systemCorner: content.systemCorner,
      }),
    ),
  );
}
