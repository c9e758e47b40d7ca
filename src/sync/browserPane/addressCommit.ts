import { normalizeAddressInput } from './addressInput';
import { sendPaneTabCommand } from './paneCommands';
import { isPaneInternalPageUrl } from './panePages';
import { getCefBrowserPaneState } from './paneStore';
import { newTabInCefBrowserPane } from './paneTabActions';
import { confirmedActiveTab } from './paneTabs';

/** Shows in the active conversation's pane what was typed into the address bar. */
export async function navigateCefBrowserPane(text: string): Promise<void> {
  const { activeSessionId, bySessionId, open } = getCefBrowserPaneState();
  if (!activeSessionId) throw new Error('browser navigation requires a visible session');
  const url = normalizeAddressInput(text);
  const tab = confirmedActiveTab(bySessionId.get(activeSessionId));

  if (tab?.kind.type === 'web' && !isPaneInternalPageUrl(url)) {
    const { targetId } = tab;
    if (!targetId) throw new Error('browser tab is not ready for navigation');
    await sendPaneTabCommand(activeSessionId, 'open', { targetId, url });
    return;
  }
  // The app's own pages and web pages can't replace each other in a tab.
  await newTabInCefBrowserPane(url, activeSessionId, { paneAlreadyOpen: open });
  if (tab) await sendPaneTabCommand(activeSessionId, 'close-tab', { tabId: tab.tabId });
}
