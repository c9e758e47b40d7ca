/** Which page a pane shows: it loads one, adds a tab for it or changes to another tab. None of this opens the pane. */
import { errorText } from '@/utils/errorText';
import { randomUUID } from '@/utils/randomUUID';
import { type NewTabKind, sendCefPaneInput, sendPaneTabCommand } from './paneCommands';
import { logPane } from './paneHost';
import { forgetPaneClose } from './paneLifecycle';
import {
  canonicalPanePageUrl,
  isCefPaneSessionUrl,
  isPaneAppPageRequiringTab,
  isPaneInternalPageUrl,
  isPluginPageUrl,
  shouldNavigatePane,
} from './panePages';
import { persistPaneState } from './paneStorage';
import { changeKnownPane, changePane, getCefBrowserPaneState, type SessionPaneState } from './paneStore';
import {
  confirmedActiveTabId,
  confirmedTabs,
  nextTabOrder,
  type PaneTabFailure,
  type PaneTabRow,
} from './paneTabs';

/**
 * What the app's own row says of a new web tab until the host reports it. The host is sent the
 * shorter `kind` with the address instead.
 */
const NEW_WEB_TAB = { type: 'web', profileId: 'default', driver: 'user', presentable: 'unknown' } as const;
const RETRY_MS = 400;

/** `current` is the page that the pane shows already: it is not loaded again. */
export async function navigateCefPaneIfRequested(
  url: string | null | undefined,
  logLabel: string,
  current?: string,
): Promise<void> {
  // A blank or missing address means that no page was requested. It must be caught here, since
  // `canonicalPanePageUrl` also accepts a missing one, as in `addPaneTab`.
  const page = url?.trim() ? canonicalPanePageUrl(url) : null;
  if (!page) return;
  // Comes before the comparison with `current`, so that an app page already on screen still gets
  // its `switch-tab` command.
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
    // Thrown again after logging, so that the caller knows the page was not loaded.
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
  // Compares canonical addresses, and only among tabs that the host has confirmed: a `switch-tab`
  // needs a tab that the host knows.
  const tab = confirmedTabs(pane?.tabs).find(({ url }) => url === page);
  if (!tab) {
    logPane(`${logLabel}: hosting app page ${page} as a tab`);
    // Without `showsPane` the new tab leaves a closed pane closed.
    return addPaneTab(owner, page);
  }
  const isActive = tab.tabId === confirmedActiveTabId(pane);
  logPane(
    `${logLabel}: ${isActive ? 're-mounting already-selected' : 'activating existing'} app tab for ${page}`,
  );
  if (!isActive) setCefBrowserPaneSessionActiveTab(owner, tab.tabId);
  // Sent even for the active tab, so that the host mounts its page again; only the change in the
  // store is left out then.
  await sendPaneTabCommand(owner, 'switch-tab', { tabId: tab.tabId });
}

/** Leaves a closed pane closed. */
export async function switchCefBrowserPaneTab(tabId: string, sessionId?: string): Promise<void> {
  const { activeSessionId, bySessionId } = getCefBrowserPaneState();
  const owner = sessionId || activeSessionId;
  if (!owner || !tabId) return;
  // Passes on the present `open`, because the default of `true` would mark a closed pane as open.
  // A conversation without a pane in the store counts as closed.
  setCefBrowserPaneSessionActiveTab(owner, tabId, bySessionId.get(owner)?.open ?? false);
  await sendPaneTabCommand(owner, 'switch-tab', { tabId });
}

/** Only a tab that the host has confirmed can be active. */
export function setCefBrowserPaneSessionActiveTab(sessionId: string, tabId: string, open = true): void {
  if (open) forgetPaneClose(sessionId);
  changeKnownPane(sessionId, (pane) => {
    // For any other tab the function returns nothing, and so gives no new state: neither `open`
    // nor the active tab is set.
    if (confirmedTabs(pane.tabs).some((row) => row.tabId === tabId))
      return { ...pane, open, activeTabId: tabId };
  });
  persistPaneState(getCefBrowserPaneState());
}

/** Adds a tab and selects it. With `showsPane` the conversation wants its pane open from now on. */
export async function addPaneTab(
  sessionId: string,
  page: string | null | undefined,
  { showsPane = false, isWebPage = false }: { showsPane?: boolean; isWebPage?: boolean } = {},
): Promise<void> {
  const url = canonicalPanePageUrl(page);
  // The app chooses the id itself and uses it for the row, the request and the command. That way a
  // failure can find its row again without an answer from the host.
  const tabId = randomUUID();
  // The caller's `isWebPage` takes precedence over the address, from which `newTabKind` might
  // conclude that it is an app page.
  const kind: NewTabKind = isWebPage ? { type: 'web', url } : newTabKind(url);
  const row = {
    tabId,
    requestId: tabId,
    kind: kind.type === 'app' ? kind : NEW_WEB_TAB,
    state: { type: 'opening' },
    url,
  };
  // The row is added before the command is sent, so the tab is visible while the host works.
  // `open` can only be switched on here, never off.
  changePane(sessionId, (pane) => ({
    ...reducePaneTabsOptimisticOpen(pane, row, Date.now()),
    open: showsPane || pane.open,
  }));
  try {
    await sendPaneTabCommand(sessionId, 'open-tab', { tabId, kind, url });
  } catch (error) {
    const failure = { tabId, reason: errorText(error), url };
    // Takes the row back and records the reason in `failed`. The error is still thrown, for the
    // caller to handle.
    changeKnownPane(sessionId, (pane) => reducePaneTabsOptimisticFailure(pane, tabId, failure));
    throw error;
  }
}

function newTabKind(url: string): NewTabKind {
  if (!isPaneInternalPageUrl(url)) return { type: 'web', url };
  // An internal page that is neither a conversation nor a plugin counts as the launcher.
  const pageKind = isCefPaneSessionUrl(url) ? 'thread' : isPluginPageUrl(url) ? 'plugin' : 'launcher';
  return { type: 'app', page: { url, pageKind } };
}

/** Shows a tab that the app has just requested. */
export function reducePaneTabsOptimisticOpen(
  pane: SessionPaneState,
  row: Omit<PaneTabRow, 'order' | 'pending' | 'pendingSince'>,
  pendingSince: number,
): SessionPaneState {
  // `pending` sets the row apart from confirmed tabs until the host reports it; `pendingSince`
  // holds the time of the request.
  const opened = { ...row, order: nextTabOrder(pane.tabs), pending: true, pendingSince };
  return { ...pane, tabs: [...pane.tabs, opened], activeTabId: row.tabId };
}

export function reducePaneTabsOptimisticFailure(
  pane: SessionPaneState,
  tabId: string,
  failure: PaneTabFailure,
): SessionPaneState {
  const tabs = removePaneTabRow(pane.tabs, tabId);
  // Prefers a tab that the host has confirmed to one still pending. If "b" fails while active and
  // a confirmed "a" remains, "a" becomes active; with no tab left it is undefined. If the user has
  // meanwhile chosen another tab, that choice stays.
  const nextActive = confirmedTabs(tabs)[0] ?? tabs[0];
  return {
    ...pane,
    tabs,
    activeTabId: pane.activeTabId === tabId ? nextActive?.tabId : pane.activeTabId,
    failed: [...pane.failed, failure],
  };
}

export function inTabOrder(rows: readonly PaneTabRow[]): PaneTabRow[] {
  // Sorts a copy, because `sort` would reorder the array held in the store.
  return [...rows].sort((a, b) => a.order - b.order);
}

/** The remaining tabs move up. */
export function removePaneTabRow(rows: readonly PaneTabRow[], tabId: string): PaneTabRow[] {
  // Sorting must come before numbering, as the index becomes the new order: of tabs 0, 1 and 2
  // without the middle one, 2 becomes 1. The rows are copied, not changed.
  return inTabOrder(rows.filter((row) => row.tabId !== tabId)).map((row, order) => ({ ...row, order }));
}
