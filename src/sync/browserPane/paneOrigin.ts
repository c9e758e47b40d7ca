/** Where the browser pane, which is a browser of its own, finds the pages of this app. */

const DEVELOPMENT_ORIGIN = 'http://localhost:8081';
/** The pane's browser doesn't know the scheme under which the desktop host serves its windows. */
const HOST_WINDOW = { protocol: 'tauri:', hostname: 'localhost' };
const HOST_ASSET_ORIGIN = 'norvo-app://localhost';

export const CEF_NEW_TAB_PATH = '/cef-newtab.html';

export function cefPaneAppAssetOrigin(): string {
  if (typeof location === 'undefined') return DEVELOPMENT_ORIGIN;
  const { protocol, hostname, origin } = location;
  if (protocol === HOST_WINDOW.protocol && hostname === HOST_WINDOW.hostname) return HOST_ASSET_ORIGIN;
  return origin && origin !== 'null' ? origin : DEVELOPMENT_ORIGIN;
}

export const CEF_BROWSER_NEW_TAB_URL = cefPaneAppAssetOrigin() + CEF_NEW_TAB_PATH;
