/** The way to the browser pane for all that lies outside of it. What works the pane loads when it is first used. */
import { openExternalUrl } from '@/utils/openExternalUrl';
import { isLinuxOS, isTauri } from '@/utils/tauri';
import { isWebPageUrl } from './panePages';
import { isPaneOnOtherMachine } from './paneScopes';
import { getCefBrowserPaneState } from './paneStore';

/** Whether this window has a browser pane to open. Without one its controls don't show. The host has none on Linux. */
export function hasBrowserPane(): boolean {
  return isTauri() && !isLinuxOS();
}

/** Whether a page can show beside this conversation. The window draws only the browsers of its own computer. */
export function canShowBeside(sessionId: string): boolean {
  return hasBrowserPane() && !isPaneOnOtherMachine(sessionId);
}

/**
 * Shows a page beside a conversation; without one, beside that on screen. Web pages always show there: a link may be in
 * a thread that lies over the conversation, and nobody would see the thread's own pane.
 */
export function openCefBrowserPane(url?: string, sessionId?: string): Promise<void> {
  return toggleCefBrowserPane(true, url, isWebPageUrl(url) ? undefined : sessionId);
}

export async function toggleCefBrowserPane(open: boolean, url?: string, sessionId?: string): Promise<void> {
  const owner = sessionId || getCefBrowserPaneState().activeSessionId;
  if (!owner || !canShowBeside(owner)) {
    // Nothing here can show the page beside the conversation, and whoever pressed a link waits for it.
    if (open && url) await openExternalUrl(url);
    return;
  }
  const { closePane, openPane } = await import('./paneOpening');
  await (open ? openPane(owner, url) : closePane(owner));
}
