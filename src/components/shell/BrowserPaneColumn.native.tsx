/** Only the desktop host has a browser pane. */
export const BrowserPaneColumn = () => null;
