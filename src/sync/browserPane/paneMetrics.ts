/** Widths and heights of the browser pane, in layout units. */

export const CEF_PANE_MIN_WIDTH = 280;
export const CEF_PANE_MAX_WIDTH = 1920;
export const CEF_PANE_DEFAULT_WIDTH = 460;
export const CEF_BROWSER_TOOLBAR_HEIGHT = 41;

/** Rounds a width and keeps it within the limits for storing; a window may have room for less. */
export function clampPaneWidth(width: number): number {
  return Math.max(CEF_PANE_MIN_WIDTH, Math.min(CEF_PANE_MAX_WIDTH, Math.round(width)));
}
