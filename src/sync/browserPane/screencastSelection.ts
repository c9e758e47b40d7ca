import type { PaneTabRow } from './paneTabs';

export type ScreencastSelection = {
  tabId: string;
  targetId: string;
  profileId: string;
  /** The user watches the agent and can't interfere. */
  readOnly: boolean;
  /** The page takes the size of the view that shows it. */
  viewportOwned: boolean;
};

/**
 * The tab that the window shows as a live picture: what an agent works in, and pages that the native pane can't draw. Null
 * while the native pane shows the active tab itself.
 */
export function selectMainWebviewScreencastTab(
  tabs: readonly PaneTabRow[],
  activeTabId: string | undefined,
): ScreencastSelection | null {
  const tab = tabs.find(({ tabId }) => tabId === activeTabId) ?? tabs[0];
  if (tab?.kind.type !== 'web' || !tab.targetId) return null;
  const readOnly = tab.driver === 'agent';
  if (!readOnly && tab.kind.presentable === 'osr') return null;
  return {
    tabId: tab.tabId,
    targetId: tab.targetId,
    profileId: tab.kind.profileId.trim() || 'default',
    readOnly,
    viewportOwned: !readOnly,
  };
}
