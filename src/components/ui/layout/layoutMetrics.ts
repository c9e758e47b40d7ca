/** The widths by which a window is divided, in layout units, and the density for a width. */
import {
  CEF_PANE_DEFAULT_WIDTH,
  CEF_PANE_MAX_WIDTH,
  CEF_PANE_MIN_WIDTH,
  clampPaneWidth,
} from '@/sync/browserPane/paneMetrics';

export { clampPaneWidth as clampStoredBrowserPaneWidth };

export const SIDEBAR_MIN_WIDTH = 250;
/** Width of the drawer that replaces the sidebar in a narrow window. */
export const SIDEBAR_DEFAULT_WIDTH = 280;
export const SIDEBAR_MAX_WIDTH = 520;
export const SIDEBAR_COMPACT_WIDTH = 340;
/** Least width that a docked sidebar or browser pane leaves to the main column. */
export const MAIN_MIN_WIDTH = 320;
/** If the browser pane's column leaves less than this, the sidebar gets no column. */
export const SIDEBAR_COLLAPSE_THRESHOLD = 600;

export const BROWSER_PANE_MIN_WIDTH = CEF_PANE_MIN_WIDTH;
/** Least width of a pane beside the main column. A stored width may be smaller. */
export const BROWSER_PANE_NATIVE_MIN_WIDTH = 460;
export const BROWSER_PANE_MAX_WIDTH = CEF_PANE_MAX_WIDTH;
export const BROWSER_PANE_DEFAULT_WIDTH = CEF_PANE_DEFAULT_WIDTH;
export const BROWSER_PANE_MIN_COMPANION_WIDTH = 400;

export const SESSION_CONTEXT_RAIL_WIDTH = 306;
/** Least width of the main column, in points, while the rail is open. */
export const SESSION_CONTEXT_RAIL_MIN_COMPANION_WIDTH = 640;

export type Density = 'compact' | 'regular' | 'wide';

/** The least width of each density above "compact". */
export const DENSITY_BREAKPOINTS = { regular: 600, wide: 1024 } as const;

export { DENSITY_BREAKPOINTS as CONTENT_DENSITY_BREAKPOINTS };

/** Smaller differences come from rounding, and would only cause renders. */
const MEASURING_TOLERANCE = 0.5;

const SIDEBAR_MAX_SHARE = 0.45;
const SIDEBAR_DEFAULT_SHARE = 0.3;

/** Never returns less than the minimum, even if the shell has no room for it. */
export function clampSidebarWidth(width: number, shellWidth: number): number {
  const largest = Math.min(
    SIDEBAR_MAX_WIDTH,
    Math.floor(shellWidth * SIDEBAR_MAX_SHARE),
    shellWidth - MAIN_MIN_WIDTH,
  );
  return clamp(Math.round(width), SIDEBAR_MIN_WIDTH, largest);
}

export function defaultSidebarWidth(shellWidth: number): number {
  return clampSidebarWidth(Math.floor(shellWidth * SIDEBAR_DEFAULT_SHARE), shellWidth);
}

/** Returns the width of a pane beside the main column: never less than the minimum, even if there is no room for it. */
export function clampDockedBrowserPaneWidth(width: number, available = Number.POSITIVE_INFINITY): number {
  const largest = Math.min(BROWSER_PANE_MAX_WIDTH, available - MAIN_MIN_WIDTH);
  return clamp(Math.round(width), BROWSER_PANE_NATIVE_MIN_WIDTH, largest);
}

export function densityForWidth(width: number): Density {
  if (width >= DENSITY_BREAKPOINTS.wide) return 'wide';
  return width >= DENSITY_BREAKPOINTS.regular ? 'regular' : 'compact';
}

/** Returns the width to use after a layout event. A hidden view measures 0, which is ignored. */
export function measuredWidth(current: number | null, width: number): number | null {
  if (width <= 0) return current;
  return current === null || Math.abs(width - current) > MEASURING_TOLERANCE ? width : current;
}

/** `least` wins if it is greater than `largest`. */
function clamp(value: number, least: number, largest: number): number {
  return Math.max(least, Math.min(largest, value));
}
