/** The tabs of a browser pane: as its host reports them, and as rows of the app's own list. */
import { asJsonObject } from '@/utils/json';
import { canonicalPanePageUrl, isPaneInternalPageUrl } from './panePages';

export type PaneTabDriver = 'user' | 'agent';

type PaneTabKind =
  | {
      type: 'web';
      profileId: string;
      driver?: string;
      /** "osr" when the host can draw the page into its native pane. */
      presentable: string;
      /** The browser's own id of the page. */
      targetId?: string;
    }
  | { type: 'app'; page: { url: string; pageKind: string } };

export type HostPaneTab = {
  id: string;
  kind: PaneTabKind;
  /** "opening", "live" and "closing" among others. */
  state: { type: string };
  url?: string;
  title?: string;
  order: number;
};

export type PaneTabRow = {
  tabId: string;
  kind: PaneTabKind;
  state: { type: string };
  /** Only web pages have it, like the driver. */
  targetId?: string;
  driver?: PaneTabDriver;
  url: string;
  title?: string;
  order: number;
  /** The app has requested the tab, and the host has not confirmed it yet. */
  pending?: boolean;
  pendingSince?: number;
  requestId?: string;
};

export type PaneTabFailure = { tabId: string; reason: string; url?: string };

/** A tab whose page the host has put to sleep. */
export type SuspendedPaneTab = { tabId: string; url?: string; title?: string };

export type PanePresentation = { mode: 'docked' } | { mode: 'fullscreen'; tabId: string };

export const DOCKED: PanePresentation = { mode: 'docked' };

type TabbedPane = { tabs: readonly PaneTabRow[]; activeTabId?: string };

/** These tabs ended because their browser did, and come back with it. */
const PASSING_FAILURES: readonly string[] = ['engine-exited', 'reclaimed'];

const NO_ROWS: readonly PaneTabRow[] = [];

const isPendingPaneTab = ({ pending }: Pick<PaneTabRow, 'pending'>): boolean => pending === true;

export const confirmedTabs = (rows: readonly PaneTabRow[] = NO_ROWS): PaneTabRow[] =>
  rows.filter((row) => !isPendingPaneTab(row));

export const pendingTabs = (rows: readonly PaneTabRow[] = NO_ROWS): PaneTabRow[] =>
  rows.filter(isPendingPaneTab);

export function confirmedActiveTab(pane: TabbedPane | undefined): PaneTabRow | undefined {
  return pane?.tabs.find((row) => row.tabId === pane.activeTabId && !isPendingPaneTab(row));
}

export function confirmedActiveTabId(pane: TabbedPane | undefined): string | undefined {
  return confirmedActiveTab(pane)?.tabId;
}

export function paneTabsForRender(pane: TabbedPane | undefined): PaneTabRow[] {
  return [...confirmedTabs(pane?.tabs), ...pendingTabs(pane?.tabs)];
}

/** The place behind the last tab. */
export function nextTabOrder(rows: readonly PaneTabRow[]): number {
  return Math.max(-1, ...rows.map(({ order }) => order)) + 1;
}

/** A page without a title goes by its address. */
export function titledPage({ title, url }: { title?: string; url: string }): { title: string; url: string } {
  return { title: title?.trim() ? title : url, url };
}

/**
 * Whether the tab shows the app's own page of a conversation. Only the host's report counts, not the page's address.
 */
export function isThreadTab({ kind }: Pick<PaneTabRow, 'kind'>): boolean {
  return kind.type === 'app' && kind.page.pageKind === 'thread';
}

/** The open web pages, as the address bar suggests them. */
export function suggestedPages(rows: readonly PaneTabRow[] | undefined): { title: string; url: string }[] {
  return confirmedTabs(rows)
    .filter(({ kind, url }) => kind.type === 'web' && !isPaneInternalPageUrl(url))
    .map(titledPage);
}

export function paneRealFailures(failed: readonly PaneTabFailure[] = []): PaneTabFailure[] {
  return failed.filter(({ reason }) => !PASSING_FAILURES.includes(reason));
}

export function projectPaneTab({ id, kind, state, url, title, order }: HostPaneTab): PaneTabRow {
  const page = kind.type === 'app' ? kind.page : undefined;
  // Another window of the app may have its new-tab page on another origin.
  const address = page?.pageKind === 'launcher' ? undefined : (url ?? page?.url);
  const row: PaneTabRow = { tabId: id, kind, state, url: canonicalPanePageUrl(address), order };
  if (title !== undefined) row.title = title;
  if (kind.type !== 'web') return row;
  const driver = normalizePaneTabDriver(kind.driver);
  if (kind.targetId !== undefined) row.targetId = kind.targetId;
  if (driver) row.driver = driver;
  return row;
}

export function normalizePaneTabDriver(value: unknown): PaneTabDriver | undefined {
  // Older hosts say "spectate", since the user then only watches.
  if (value === 'agent' || value === 'spectate') return 'agent';
  return value === 'user' ? 'user' : undefined;
}

/** Undefined when the host has said nothing about it. */
export function normalizePanePresentation(value: unknown): PanePresentation | undefined {
  if (typeof value !== 'object' || value === null) return;
  const { mode, tabId } = asJsonObject(value);
  return mode === 'fullscreen' && typeof tabId === 'string' && tabId ? { mode, tabId } : DOCKED;
}
