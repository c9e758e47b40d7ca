/** How the desktop sidebar stands. Today it has no icon rail to collapse to, whatever the user once wished. */
export function useWobbaDesktopShellState(): { collapsed: boolean } {
  return { collapsed: false };
}
