/** What is done with the page of a tab: history, who drives it, the whole screen for it. */
import { errorText } from '@/utils/errorText';
import { sendCefPaneInput, sendPaneTabCommand } from './paneCommands';
import { logPane, type PaneInput } from './paneHost';
import { getCefBrowserPaneState, type SessionPaneState } from './paneStore';
import { openCefBrowserPaneSessionTab } from './paneTabActions';
import { confirmedActiveTab, confirmedTabs, type PaneTabDriver } from './paneTabs';
import { openCefBrowserPane } from './paneToggle';

type HistoryStep = 'go_back' | 'go_forward' | 'reload';

const HISTORY_RETRY_MS = 300;
const POPUP_RETRY_MS = 500;

export const goBackCefBrowserPane = () => moveInHistory('go_back');
export const goForwardCefBrowserPane = () => moveInHistory('go_forward');
export const reloadCefBrowserPane = () => moveInHistory('reload');

/** Only web pages have a history. */
function paneHistoryCommandParams(
  eventType: HistoryStep,
  sessionId: string | null,
  pane: SessionPaneState | undefined,
): PaneInput | null {
  // A tab still pending counts as none here, so a step pressed before the host has confirmed the
  // active tab gives null.
  const tab = confirmedActiveTab(pane);
  // The check of the kind also covers a missing tab, whose kind is undefined. A web tab needs its
  // targetId as well, since the input names the page by it.
  if (!sessionId || tab?.kind.type !== 'web' || !tab.targetId) return null;
  return { eventType, sessionId, tabId: tab.tabId, targetId: tab.targetId };
}

async function moveInHistory(step: HistoryStep): Promise<void> {
  const { activeSessionId, bySessionId } = getCefBrowserPaneState();
  const pane = bySessionId.get(activeSessionId ?? '');
  const input = paneHistoryCommandParams(step, activeSessionId, pane);
  // With no web page to move, the press is dropped without a log line. The step names itself in a
  // warning, as in "go_back dispatch failed: …".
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
  // Rows of the app's own pages carry no driver, so nothing is sent for them. Unlike a history
  // step, a command that fails here rejects to the caller.
  if (tab && tab.kind.type !== 'app') await sendPaneTabCommand(owner, 'set-driver', { tabId, driver });
}

export async function presentCefBrowserPaneTabFullscreen(sessionId: string, tabId: string): Promise<void> {
  if (sessionId && tabId) {
    await sendPaneTabCommand(sessionId, 'set-presentation', { mode: 'fullscreen', tabId });
  }
}

/** Opens the pane at the tab that shows a page of the browser. Without such a tab it only opens. */
export async function focusCefBrowserPaneTarget(
  sessionId: string,
  targetId?: string,
  { fullscreen = false }: { fullscreen?: boolean } = {},
): Promise<void> {
  const { tabs } = getCefBrowserPaneState().bySessionId.get(sessionId) ?? {};
  // An undefined targetId must not reach the search: rows of the app's own pages have none either,
  // so the first of them would match.
  const tab = targetId && confirmedTabs(tabs).find((row) => row.targetId === targetId);
  if (!tab) return openCefBrowserPane(undefined, sessionId);
  await openCefBrowserPaneSessionTab(sessionId, tab.tabId);
  // Sent only after the tab has been opened. If that rejects, no fullscreen command goes out.
  if (fullscreen) await presentCefBrowserPaneTabFullscreen(sessionId, tab.tabId);
}

/** Takes in a window that a page has opened. */
export async function adoptCefBrowserPanePopup(url: string, sessionId?: string): Promise<void> {
  const owner = sessionId || getCefBrowserPaneState().activeSessionId;
  if (owner)
    await sendOrWarn({ eventType: 'adopt_popup', url, sessionId: owner }, POPUP_RETRY_MS, 'adopt_popup');
  else logPane('adopt_popup skipped; no visible pane session', 'warn');
}

/**
 * Ends a failed send in a warning, so callers that await it, such as those of the history buttons,
 * see no rejection and can't tell that it failed.
 */
async function sendOrWarn(input: PaneInput, retryMs: number, logLabel: string): Promise<void> {
  try {
    await sendCefPaneInput(input, { retryMs, logLabel });
  } catch (error) {
    logPane(`${logLabel} failed: ${errorText(error)}`, 'warn');
  }
}
