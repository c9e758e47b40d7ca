import { openExternalUrl } from '@/utils/openExternalUrl';

/**
 * Whether this window has a browser pane to open. Without one its controls don't show.
 * STAND-IN: until the pane is built, no window has.
 */
export function hasBrowserPane(): boolean {
  return false;
}

/**
 * Shows a page in the browser pane beside a conversation.
 * STAND-IN: until the pane is built, the system's browser opens it, as on a computer that has no pane.
 */
export async function openCefBrowserPane(url: string, _sessionId?: string): Promise<void> {
  await openExternalUrl(url);
}

/**
 * Opens or closes a conversation's pane.
 * STAND-IN: there is no pane yet, so that only an address that is to be opened has an effect.
 */
export async function toggleCefBrowserPane(
  open: boolean,
  url: string | undefined,
  sessionId: string,
): Promise<void> {
  if (open && url) await openCefBrowserPane(url, sessionId);
}
