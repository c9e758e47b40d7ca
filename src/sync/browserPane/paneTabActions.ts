/** What is done with the tabs of a pane and with their pages. Without a conversation the pane on screen is meant. */
import { errorText } from '@/utils/errorText';
import { scheduleNativeCefBrowserPaneClose } from './nativePaneClose';
import { sendCefPaneInput, sendPaneTabCommand } from './paneCommands';
import { logPane, type PaneInput } from './paneHost';
import {
  addPaneTab,
  inTabOrder,
  removePaneTabRow,
  setCefBrowserPaneSessionActiveTab,
} from './paneNavigation';
import { persistOmniboxTabs, persistPaneState } from './paneStorage';
import { changeKnownPane, changePane, getCefBrowserPaneState, type SessionPaneState } from './paneStore';
import { confirmedActiveTab, confirmedTabs, type PaneTabDriver, type PaneTabRow } from './paneTabs';
import { openCefBrowserPane } from './paneToggle';

/**
 * Decide whether a new tab also brings its pane into view, and what kind of address it may open.
 */
type NewTabOptions = {
  /** "daemon" when the tab wasn't opened by the user: a closed pane then stays closed. */
  origin?: 'user' | 'daemon';
  paneAlreadyOpen?: boolean;
  /** A website has requested the tab, which may open none of the app's own pages. */
  isWebPage?: boolean;
};

type HistoryStep = 'go_back' | 'go_forward' | 'reload';

const HISTORY_RETRY_MS = 300;
const POPUP_RETRY_MS = 500;

/**
 * Adds a tab to the given conversation or the active one, and does nothing without either. When
 * the host refuses the tab, the error reaches the caller and the pane isn't opened.
 */
export async function newTabInCefBrowserPane(
  url?: string | null,
  sessionId?: string | null,
  { origin = 'user', paneAlreadyOpen = false, isWebPage }: NewTabOptions = {},
): Promise<void> {
  const { activeSessionId } = getCefBrowserPaneState();
  const owner = sessionId || activeSessionId;
  if (!owner) return;
  // A tab that the user adds to a conversation in the background must not open the pane over the
  // active one.
  const showsPane = origin === 'user' && owner === activeSessionId;
  await addPaneTab(owner, url, { showsPane, isWebPage });
  if (showsPane && !paneAlreadyOpen) await openCefBrowserPane(undefined, owner);
}

/** Opens the pane at one of its tabs. */
export async function openCefBrowserPaneSessionTab(sessionId: string, tabId: string): Promise<void> {
  const tab = findTab(sessionId, tabId);
  // Pending rows aren't found, and a tab that is still opening can't be switched to yet. Both
  // cases end quietly and leave the pane as it is.
  if (!tab || tab.state.type === 'opening') return;
  // The store switches before the host is asked. If the command rejects, the local choice stays,
  // but the pane isn't opened.
  setCefBrowserPaneSessionActiveTab(sessionId, tabId);
  await sendPaneTabCommand(sessionId, 'switch-tab', { tabId });
  await openCefBrowserPane(undefined, sessionId);
}

/** Opens the pane at the tab that shows a page of the browser. Without such a tab it only opens. */
export async function focusCefBrowserPaneTarget(
  sessionId: string,
  targetId?: string,
  { fullscreen = false }: { fullscreen?: boolean } = {},
): Promise<void> {
  const { tabs } = getCefBrowserPaneState().bySessionId.get(sessionId) ?? {};
  const tab = targetId && confirmedTabs(tabs).find((row) => row.targetId === targetId);
  if (!tab) return openCefBrowserPane(undefined, sessionId);
  await openCefBrowserPaneSessionTab(sessionId, tab.tabId);
  if (fullscreen) await presentCefBrowserPaneTabFullscreen(sessionId, tab.tabId);
}

/**
 * The row leaves the store first, so the tab bar reacts at once, and the host is told afterwards.
 * A tab that is still pending isn't found, so the call does nothing for it.
 */
export async function closeCefBrowserPaneTab(tabId: string, sessionId?: string): Promise<void> {
  const owner = sessionId || getCefBrowserPaneState().activeSessionId;
  if (!owner || !findTab(owner, tabId)) return;
  removeCefPanePageFromStore(owner, tabId);
  try {
    await sendPaneTabCommand(owner, 'close-tab', { tabId });
  } catch (error) {
    // The row isn't put back; the failure records that the host refused. It carries no `url`, so
    // `retryFailedCefBrowserPaneTab` returns without opening anything for it.
    const failure = { tabId, reason: errorText(error) };
    changeKnownPane(owner, (pane) => ({ ...pane, failed: [...pane.failed, failure] }));
    throw error;
  }
  // Read again after the wait, since the user may have changed conversations or reopened the pane
  // meanwhile. The native pane may close only if the owner is still active and its pane is closed.
  const { activeSessionId, open } = getCefBrowserPaneState();
  if (owner === activeSessionId && !open) scheduleNativeCefBrowserPaneClose();
}

/** The pane closes with its last tab. */
function removeCefPanePageFromStore(sessionId: string, tabId: string): void {
  const pane = getCefBrowserPaneState().bySessionId.get(sessionId);
  if (!pane) return;
  const tabs = removePaneTabRow(pane.tabs, tabId);
  // The neighbour is looked up in the old rows. In `tabs` the closed one is already missing, so
  // its position would be lost and the first tab would be taken.
  const activeTabId =
    pane.activeTabId === tabId ? adjacentPaneTabAfterClose(pane.tabs, tabId)?.tabId : pane.activeTabId;
  // A closed pane stays closed even if tabs remain; an open one closes when the list becomes
  // empty.
  changePane(sessionId, () => ({ ...pane, tabs, activeTabId, open: pane.open && tabs.length > 0 }));
  persistPaneState(getCefBrowserPaneState());
  persistOmniboxTabs(tabs);
}

/** The tab that takes the place of a closed one: its right neighbour, else its left one. */
export function adjacentPaneTabAfterClose(
  rows: readonly PaneTabRow[],
  tabId: string,
): PaneTabRow | undefined {
  // Pending tabs don't count as neighbours, and the rows are sorted because their array order may
  // differ from the tab bar.
  const tabs = inTabOrder(confirmedTabs(rows));
  const index = tabs.findIndex((row) => row.tabId === tabId);
  // For a, b, c, closing c finds nothing at index 3 and takes b at index 1. A lone tab has neither
  // neighbour, which gives undefined.
  return index < 0 ? tabs[0] : (tabs[index + 1] ?? tabs[index - 1]);
}

/** Tabs that failed or were put to sleep leave the list; without a tab all of them. */
export async function dismissEndedCefBrowserPaneTabs(sessionId: string, tabId?: string): Promise<void> {
  // The rows go before the host answers and don't come back if it fails. That failure is only
  // logged, so callers can't tell it from success.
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
  // Failures come first, so a failed row wins over a suspended one with the same id.
  const ended = [...(pane?.failed ?? []), ...(pane?.suspended ?? [])].find((row) => row.tabId === tabId);
  if (!ended?.url) return;
  // The new tab must succeed before the old row is dismissed. If opening throws, the ended row
  // stays and can be tried again.
  await newTabInCefBrowserPane(ended.url, sessionId);
  await dismissEndedCefBrowserPaneTabs(sessionId, tabId);
}

function dropEndedRowsLocally(sessionId: string, tabId?: string): void {
  // Without a `tabId` this is false for every row, which empties both lists. With one, just the
  // matching row goes.
  const stays = (row: { tabId: string }) => tabId !== undefined && row.tabId !== tabId;
  changeKnownPane(sessionId, (pane) => ({
    ...pane,
    failed: pane.failed.filter(stays),
    suspended: pane.suspended.filter(stays),
  }));
}

/**
 * Looks among confirmed tabs alone, so callers treat a requested tab like an unknown one.
 */
function findTab(sessionId: string, tabId: string) {
  const tabs = getCefBrowserPaneState().bySessionId.get(sessionId)?.tabs;
  return confirmedTabs(tabs).find((row) => row.tabId === tabId);
}

export const goBackCefBrowserPane = () => moveInHistory('go_back');
export const goForwardCefBrowserPane = () => moveInHistory('go_forward');
export const reloadCefBrowserPane = () => moveInHistory('reload');

/** Only web pages have a history. */
function paneHistoryCommandParams(
  eventType: HistoryStep,
  sessionId: string | null,
  pane: SessionPaneState | undefined,
): PaneInput | null {
  // The input names the page as well as the tab, so a web tab that has no `targetId` yet gives
  // null, and `moveInHistory` then sends nothing.
  const tab = confirmedActiveTab(pane);
  if (!sessionId || tab?.kind.type !== 'web' || !tab.targetId) return null;
  return { eventType, sessionId, tabId: tab.tabId, targetId: tab.targetId };
}

/**
 * Acts on the pane on screen. Failures end as a warning in `sendOrWarn`, so the promise doesn't
 * reject when the host refuses.
 */
async function moveInHistory(step: HistoryStep): Promise<void> {
  const { activeSessionId, bySessionId } = getCefBrowserPaneState();
  const pane = bySessionId.get(activeSessionId ?? '');
  const input = paneHistoryCommandParams(step, activeSessionId, pane);
  if (input) await sendOrWarn(input, HISTORY_RETRY_MS, `${step} dispatch`);
}

export async function setCefBrowserPaneTabDriver(
  tabId: string,
  driver: PaneTabDriver,
  sessionId?: string,
): Promise<void> {
  const { activeSessionId, bySessionId } = getCefBrowserPaneState();
  const owner = sessionId || activeSessionId;
  const tab = owner && confirmedTabs(bySessionId.get(owner)?.tabs).find((row) => row.tabId === tabId);
  // The app's own pages are skipped without an error, as are unknown and pending tabs. Unlike the
  // history steps, a failed command rejects here.
  if (tab && tab.kind.type !== 'app') await sendPaneTabCommand(owner, 'set-driver', { tabId, driver });
}

export async function presentCefBrowserPaneTabFullscreen(sessionId: string, tabId: string): Promise<void> {
  if (sessionId && tabId) {
    await sendPaneTabCommand(sessionId, 'set-presentation', { mode: 'fullscreen', tabId });
  }
}

/** Takes in a window that a page has opened. */
export async function adoptCefBrowserPanePopup(url: string, sessionId?: string): Promise<void> {
  // A popup without a given conversation goes to the active one. With neither, it is dropped and a
  // warning is logged.
  const owner = sessionId || getCefBrowserPaneState().activeSessionId;
  if (owner)
    await sendOrWarn({ eventType: 'adopt_popup', url, sessionId: owner }, POPUP_RETRY_MS, 'adopt_popup');
  else logPane('adopt_popup skipped; no visible pane session', 'warn');
}

/**
 * For actions whose caller has nothing to undo: an error that remains after sending goes to the
 * log under `logLabel` and isn't thrown.
 */
async function sendOrWarn(input: PaneInput, retryMs: number, logLabel: string): Promise<void> {
  try {
    await sendCefPaneInput(input, { retryMs, logLabel });
  } catch (error) {
    logPane(`${logLabel} failed: ${errorText(error)}`, 'warn');
  }
}
