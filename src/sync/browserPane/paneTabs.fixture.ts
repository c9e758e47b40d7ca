/*
 * Builds tabs as a host reports them, and rows through the real projectPaneTab, so that test rows
 * keep the app's own shape.
 */
import { type HostPaneTab, type PaneTabRow, projectPaneTab } from './paneTabs';

/** A web page that the user has open. */
export function hostTab(id: string, order = 0, changes: Partial<HostPaneTab> = {}): HostPaneTab {
  const kind = {
    type: 'web' as const,
    profileId: 'default',
    driver: 'user',
    presentable: 'osr',
    targetId: `target-${id}`,
  };
  return { id, kind, state: { type: 'live' }, url: `https://${id}.example/`, order, ...changes };
}

/**
 * The changes apply after the projection: another kind leaves targetId and driver as they were.
 */
export function tabRow(tabId: string, order = 0, changes: Partial<PaneTabRow> = {}): PaneTabRow {
  return { ...projectPaneTab(hostTab(tabId, order)), ...changes };
}
