/** Changes of a pane's tabs that show at once and go out as commands. None of them opens the pane. */
import { errorText } from '@/utils/errorText';
import { randomUUID } from '@/utils/randomUUID';
import { type NewTabKind, sendPaneTabCommand } from './paneCommands';
import { forgetPaneClose } from './paneLifecycle';
import {
  canonicalPanePageUrl,
  isCefPaneSessionUrl,
  isPaneInternalPageUrl,
  isPluginPageUrl,
} from './panePages';
import { persistOmniboxTabs, persistPaneState } from './paneStorage';
import { changeKnownPane, changePane, getCefBrowserPaneState } from './paneStore';
import {
  adjacentPaneTabAfterClose,
  reducePaneTabsOptimisticFailure,
  reducePaneTabsOptimisticOpen,
  removePaneTabRow,
} from './paneTabReducers';
import { confirmedTabs } from './paneTabs';

const NEW_WEB_TAB = { type: 'web', profileId: 'default', driver: 'user', presentable: 'unknown' } as const;

type NewTabOptions = {
  /** The conversation wants its pane open from now on. */
  showsPane?: boolean;
  /** A website has requested the tab, which may open none of the app's own pages. */
  isWebPage?: boolean;
};

/** Adds a tab and selects it. */
export async function addPaneTab(
  sessionId: string,
  page: string | null | undefined,
  { showsPane = false, isWebPage = false }: NewTabOptions = {},
): Promise<void> {
  const url = canonicalPanePageUrl(page);
  const tabId = randomUUID();
  const kind: NewTabKind = isWebPage ? { type: 'web', url } : newTabKind(url);
  const row = {
    tabId,
    requestId: tabId,
    kind: kind.type === 'app' ? kind : NEW_WEB_TAB,
    state: { type: 'opening' },
    url,
  };
  changePane(sessionId, (pane) => ({
    ...reducePaneTabsOptimisticOpen(pane, row, Date.now()),
    open: showsPane || pane.open,
  }));
  try {
    await sendPaneTabCommand(sessionId, 'open-tab', { tabId, kind, url });
  } catch (error) {
    const failure = { tabId, reason: errorText(error), url };
    changeKnownPane(sessionId, (pane) => reducePaneTabsOptimisticFailure(pane, tabId, failure));
    throw error;
  }
}

/** Only a tab that the host has confirmed can be active. */
export function setCefBrowserPaneSessionActiveTab(sessionId: string, tabId: string, open = true): void {
  if (open) forgetPaneClose(sessionId);
  changeKnownPane(sessionId, (pane) => {
    if (confirmedTabs(pane.tabs).some((row) => row.tabId === tabId))
      return { ...pane, open, activeTabId: tabId };
  });
  persistPaneState(getCefBrowserPaneState());
}

export async function switchCefBrowserPaneTab(tabId: string, sessionId?: string): Promise<void> {
  const { activeSessionId, bySessionId } = getCefBrowserPaneState();
  const owner = sessionId || activeSessionId;
  if (!owner || !tabId) return;
  setCefBrowserPaneSessionActiveTab(owner, tabId, bySessionId.get(owner)?.open ?? false);
  await sendPaneTabCommand(owner, 'switch-tab', { tabId });
}

/** False when there was no such tab. The pane closes with its last one. */
export function removeCefPanePageFromStore(sessionId: string, tabId: string): boolean {
  const pane = getCefBrowserPaneState().bySessionId.get(sessionId);
  if (!pane?.tabs.some((row) => row.tabId === tabId)) return false;
  const tabs = removePaneTabRow(pane.tabs, tabId);
  const activeTabId =
    pane.activeTabId === tabId ? adjacentPaneTabAfterClose(pane.tabs, tabId)?.tabId : pane.activeTabId;
  changePane(sessionId, () => ({ ...pane, tabs, activeTabId, open: pane.open && tabs.length > 0 }));
  persistPaneState(getCefBrowserPaneState());
  persistOmniboxTabs(tabs);
  return true;
}

function newTabKind(url: string): NewTabKind {
  if (!isPaneInternalPageUrl(url)) return { type: 'web', url };
  const pageKind = isCefPaneSessionUrl(url) ? 'thread' : isPluginPageUrl(url) ? 'plugin' : 'launcher';
  return { type: 'app', page: { url, pageKind } };
}
