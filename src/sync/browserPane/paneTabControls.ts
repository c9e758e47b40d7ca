/** What the app does with the tabs of the browser pane. */
import { t } from '@/text';

/**
 * Brings the tab that shows a page to the front.
 * STAND-IN: fails with a text for the user, since there is no pane yet.
 */
export async function focusCefBrowserPaneTarget(
  _sessionId: string,
  _targetId: string,
  _options: { fullscreen: boolean },
): Promise<void> {
  throw new Error(t('wobbaUi.notAvailableYet'));
}

/**
 * Opens a conversation's pane at one of its tabs.
 * STAND-IN: no pane has tabs yet.
 */
export async function openCefBrowserPaneSessionTab(_sessionId: string, _tabId: string): Promise<void> {}

/**
 * Closes a tab of a conversation's pane.
 * STAND-IN: no pane has tabs yet.
 */
export async function closeCefBrowserPaneTab(_tabId: string, _sessionId?: string): Promise<void> {}
