/** Shows the page that a pane is opened for. */
import { errorText } from '@/utils/errorText';
import { sendCefPaneInput, sendPaneTabCommand } from './paneCommands';
import { logPane } from './paneHost';
import { canonicalPanePageUrl, isPaneAppPageRequiringTab, shouldNavigatePane } from './panePages';
import { getCefBrowserPaneState } from './paneStore';
import { addPaneTab, setCefBrowserPaneSessionActiveTab } from './paneTabChanges';
import { confirmedActiveTabId, confirmedTabs } from './paneTabs';

const RETRY_MS = 400;

/** `current` is the page that the pane shows already: it is not loaded again. */
export async function navigateCefPaneIfRequested(
  url: string | null | undefined,
  logLabel: string,
  current?: string,
): Promise<void> {
  const page = url?.trim() ? canonicalPanePageUrl(url) : null;
  if (!page) return;
  if (isPaneAppPageRequiringTab(page)) return showAppPage(page, logLabel);
  if (!shouldNavigatePane(page, current)) {
    logPane(`${logLabel}: already at ${page}, not reloading it`);
    return;
  }
  logPane(`navigating pane to ${page}`);
  try {
    await sendCefPaneInput({ eventType: 'navigate', url: page }, { retryMs: RETRY_MS, logLabel });
  } catch (error) {
    logPane(`${logLabel} failed: ${errorText(error)}`, 'warn');
    throw error;
  }
}

/** A web page can't become one of the app's own: such a page has a tab for itself. */
async function showAppPage(page: string, logLabel: string): Promise<void> {
  const { activeSessionId: owner, bySessionId } = getCefBrowserPaneState();
  if (!owner) {
    logPane(`${logLabel}: no owning session for app page ${page}`, 'warn');
    return;
  }
  const pane = bySessionId.get(owner);
  const tab = confirmedTabs(pane?.tabs).find(({ url }) => url === page);
  if (!tab) {
    logPane(`${logLabel}: hosting app page ${page} as a tab`);
    return addPaneTab(owner, page);
  }
  const isActive = tab.tabId === confirmedActiveTabId(pane);
  logPane(
    `${logLabel}: ${isActive ? 're-mounting already-selected' : 'activating existing'} app tab for ${page}`,
  );
  if (!isActive) setCefBrowserPaneSessionActiveTab(owner, tab.tabId);
  await sendPaneTabCommand(owner, 'switch-tab', { tabId: tab.tabId });
}
