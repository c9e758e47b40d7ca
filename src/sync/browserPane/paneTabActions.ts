/** What the user does with the tabs of a pane. Without a conversation the pane on screen is meant. */
import { errorText } from '@/utils/errorText';
import { scheduleNativeCefBrowserPaneClose } from './nativePaneClose';
import { sendPaneTabCommand } from './paneCommands';
import { logPane } from './paneHost';
import { changeKnownPane, getCefBrowserPaneState } from './paneStore';
import { addPaneTab, removeCefPanePageFromStore, setCefBrowserPaneSessionActiveTab } from './paneTabChanges';
import { confirmedTabs } from './paneTabs';
import { openCefBrowserPane } from './paneToggle';

type NewTabOptions = {
  /** "daemon" when the tab wasn't opened by the user: a closed pane then stays closed. */
  origin?: 'user' | 'daemon';
  paneAlreadyOpen?: boolean;
  isWebPage?: boolean;
};

export async function newTabInCefBrowserPane(
  url?: string | null,
  sessionId?: string | null,
  { origin = 'user', paneAlreadyOpen = false, isWebPage }: NewTabOptions = {},
): Promise<void> {
  const { activeSessionId } = getCefBrowserPaneState();
  const owner = sessionId || activeSessionId;
  if (!owner) return;
  const showsPane = origin === 'user' && owner === activeSessionId;
  await addPaneTab(owner, url, { showsPane, isWebPage });
  if (showsPane && !paneAlreadyOpen) await openCefBrowserPane(undefined, owner);
}

/** Opens the pane at one of its tabs. */
export async function openCefBrowserPaneSessionTab(sessionId: string, tabId: string): Promise<void> {
  const tab = findTab(sessionId, tabId);
  if (!tab || tab.state.type === 'opening') return;
  setCefBrowserPaneSessionActiveTab(sessionId, tabId);
  await sendPaneTabCommand(sessionId, 'switch-tab', { tabId });
  await openCefBrowserPane(undefined, sessionId);
}

export async function closeCefBrowserPaneTab(tabId: string, sessionId?: string): Promise<void> {
  const owner = sessionId || getCefBrowserPaneState().activeSessionId;
  if (!owner || !findTab(owner, tabId)) return;
  removeCefPanePageFromStore(owner, tabId);
  try {
    await sendPaneTabCommand(owner, 'close-tab', { tabId });
  } catch (error) {
    const failure = { tabId, reason: errorText(error) };
    changeKnownPane(owner, (pane) => ({ ...pane, failed: [...pane.failed, failure] }));
    throw error;
  }
  const { activeSessionId, open } = getCefBrowserPaneState();
  if (owner === activeSessionId && !open) scheduleNativeCefBrowserPaneClose();
}

/** Tabs that failed or were put to sleep leave the list; without a tab all of them. */
export async function dismissEndedCefBrowserPaneTabs(sessionId: string, tabId?: string): Promise<void> {
  dropEndedRowsLocally(sessionId, tabId);
  try {
    await sendPaneTabCommand(sessionId, 'dismiss-ended', tabId ? { tabId } : {});
  } catch (error) {
    logPane(`dismiss-ended failed: ${errorText(error)}`, 'warn');
  }
}

/** Opens the page of a tab that has ended. */
export async function retryFailedCefBrowserPaneTab(sessionId: string, tabId: string): Promise<void> {
  const pane = getCefBrowserPaneState().bySessionId.get(sessionId);
  const ended = [...(pane?.failed ?? []), ...(pane?.suspended ?? [])].find((row) => row.tabId === tabId);
  if (!ended?.url) return;
  await newTabInCefBrowserPane(ended.url, sessionId);
  await dismissEndedCefBrowserPaneTabs(sessionId, tabId);
}

function dropEndedRowsLocally(sessionId: string, tabId?: string): void {
  const stays = (row: { tabId: string }) => tabId !== undefined && row.tabId !== tabId;
  changeKnownPane(sessionId, (pane) => ({
    ...pane,
    failed: pane.failed.filter(stays),
    suspended: pane.suspended.filter(stays),
  }));
}

function findTab(sessionId: string, tabId: string) {
  const tabs = getCefBrowserPaneState().bySessionId.get(sessionId)?.tabs;
  return confirmedTabs(tabs).find((row) => row.tabId === tabId);
}
