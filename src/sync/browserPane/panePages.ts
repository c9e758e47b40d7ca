/** The app's own pages among those that the browser pane shows. */

const NEW_TAB_PAGE = '/cef-newtab.html';
const SESSION_PAGE = '/pane/session/';
/** Only the path counts, so any origin serves for an address without one. */
const ANY_ORIGIN = 'http://localhost';

export function isNorvoNewTabUrl(url: string | null | undefined): boolean {
  const address = url?.trim();
  return !address || address === 'about:blank' || address.endsWith(NEW_TAB_PAGE);
}

/** A conversation in a tab of the pane. */
export function isCefPaneSessionUrl(url: string | null | undefined): boolean {
  if (!url) return false;
  try {
    return new URL(url, ANY_ORIGIN).pathname.startsWith(SESSION_PAGE);
  } catch {
    return url.includes(SESSION_PAGE);
  }
}
