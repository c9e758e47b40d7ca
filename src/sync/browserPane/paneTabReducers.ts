/** How the list of a pane's tabs changes: by the host's reports, and at once by what the user does. */

import { elapsedSince } from '@/utils/clock';
import type { SessionPaneState } from './paneStore';
import {
  confirmedTabs,
  normalizePanePresentation,
  type PanePresentation,
  type PaneTabFailure,
  type PaneTabRow,
  paneRealFailures,
  pendingTabs,
  type SuspendedPaneTab,
} from './paneTabs';

/** How long a tab that the app has requested may take to be confirmed. */
const CEF_PANE_PENDING_TAB_TIMEOUT_MS = 10_000;

/** A pane as its host reports it. */
type PaneTabsSnapshot = {
  /** In the order of the tab bar. */
  tabs?: readonly PaneTabRow[];
  activeTabId?: string | null;
  closedTabIds?: readonly string[];
  failed?: readonly PaneTabFailure[];
  /** Without a list, the known ones stay. */
  suspended?: readonly SuspendedPaneTab[];
  paneOpen?: boolean;
  presentation?: PanePresentation;
};

export function reducePaneTabsSnapshot(
  pane: SessionPaneState,
  snapshot: PaneTabsSnapshot,
  now: number,
): SessionPaneState {
  const confirmed = snapshot.tabs ?? [];
  const firstPendingOrder = nextOrder(confirmed);
  const pending = pendingTabs(pane.tabs)
    .filter(
      (row) =>
        elapsedSince(row.pendingSince ?? now, now) < CEF_PANE_PENDING_TAB_TIMEOUT_MS &&
        !confirmed.some((other) => panePendingRowMatchesConfirmed(row, other)),
    )
    .map((row, index) => ({ ...row, order: firstPendingOrder + index }));

  return {
    ...pane,
    tabs: [...confirmed, ...pending],
    activeTabId: pickPaneActiveTabId(snapshot.activeTabId, pane.activeTabId, confirmed, pending),
    closedTabIds: snapshot.closedTabIds ?? [],
    failed: paneRealFailures(snapshot.failed),
    suspended: snapshot.suspended ?? pane.suspended,
    open: snapshot.paneOpen ?? pane.open,
    presentation: normalizePanePresentation(snapshot.presentation) ?? pane.presentation,
  };
}

function panePendingRowMatchesConfirmed(pending: PaneTabRow, confirmed: PaneTabRow): boolean {
  return (['tabId', 'targetId', 'requestId'] as const).some(
    (id) => !!pending[id] && pending[id] === confirmed[id],
  );
}

function pickPaneActiveTabId(
  reported: string | null | undefined,
  previous: string | undefined,
  confirmed: readonly PaneTabRow[],
  pending: readonly PaneTabRow[],
): string | undefined {
  const active =
    confirmed.find(({ tabId }) => tabId === reported) ??
    pending.find(({ tabId }) => tabId === previous) ??
    confirmed[0] ??
    pending[0];
  return active?.tabId;
}

/** Shows a tab that the app has just requested. */
export function reducePaneTabsOptimisticOpen(
  pane: SessionPaneState,
  row: Omit<PaneTabRow, 'order' | 'pending' | 'pendingSince'>,
  pendingSince: number,
): SessionPaneState {
  const opened = { ...row, order: nextOrder(pane.tabs), pending: true, pendingSince };
  return { ...pane, tabs: [...pane.tabs, opened], activeTabId: row.tabId };
}

export function reducePaneTabsOptimisticFailure(
  pane: SessionPaneState,
  tabId: string,
  failure: PaneTabFailure,
): SessionPaneState {
  const tabs = removePaneTabRow(pane.tabs, tabId);
  const nextActive = confirmedTabs(tabs)[0] ?? tabs[0];
  return {
    ...pane,
    tabs,
    activeTabId: pane.activeTabId === tabId ? nextActive?.tabId : pane.activeTabId,
    failed: [...pane.failed, failure],
  };
}

export function removePaneTabRow(rows: readonly PaneTabRow[], tabId: string): PaneTabRow[] {
  return inOrder(rows.filter((row) => row.tabId !== tabId)).map((row, order) => ({ ...row, order }));
}

/** The tab that takes the place of a closed one: its right neighbour, else its left one. */
export function adjacentPaneTabAfterClose(
  rows: readonly PaneTabRow[],
  tabId: string,
): PaneTabRow | undefined {
  const tabs = inOrder(confirmedTabs(rows));
  const index = tabs.findIndex((row) => row.tabId === tabId);
  return index < 0 ? tabs[0] : (tabs[index + 1] ?? tabs[index - 1]);
}

function inOrder(rows: readonly PaneTabRow[]): PaneTabRow[] {
  return [...rows].sort((a, b) => a.order - b.order);
}

function nextOrder(rows: readonly PaneTabRow[]): number {
  return Math.max(-1, ...rows.map(({ order }) => order)) + 1;
}
