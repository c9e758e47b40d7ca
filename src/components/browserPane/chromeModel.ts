/** The state of the controls above the browser pane, and the width of its tabs. */
import {
  type PanePresentation,
  type PaneTabFailure,
  type PaneTabRow,
  paneRealFailures,
  type SuspendedPaneTab,
} from '@/sync/browserPane/paneTabs';
import { parseUrl } from '@/sync/server/endpointPolicy';

/** A notice about tabs that ended by themselves. */
export type EndedBanner =
  | { kind: 'failed'; tabId: string; url?: string; reason: string }
  | { kind: 'suspended'; tabId: string; url: string; title?: string; count: number };

export const STRIP_PADDING = 6;
export const TAB_GAP = 4;
export const NEW_TAB_BUTTON_WIDTH = 34;
const TAB_MIN_WIDTH = 40;
const TAB_MAX_WIDTH = 190;
const TITLE_MIN_TAB_WIDTH = 64;
const CLOSE_MIN_TAB_WIDTH = 56;

/** A failure has priority. Suspended tabs are only shown when there are no others. */
export function paneEndedBanner({
  failed,
  suspended,
  confirmedTabCount,
}: {
  failed: readonly PaneTabFailure[];
  suspended: readonly SuspendedPaneTab[];
  confirmedTabCount: number;
}): EndedBanner | null {
  const failure = paneRealFailures(failed).at(-1);
  if (failure) return { kind: 'failed', ...failure };
  if (confirmedTabCount > 0) return null;
  const pages = suspended.flatMap(({ url, ...tab }) => (url ? [{ ...tab, url }] : []));
  const last = pages.at(-1);
  return last ? { kind: 'suspended', ...last, count: pages.length } : null;
}

export function paneEndedLabel(url: string | undefined, title: string | undefined): string {
  return title?.trim() || parseUrl(url ?? '')?.host || url || '';
}

export function paneTabWidth(paneWidth: number, rightInset: number, tabCount: number): number {
  const room = Math.max(0, paneWidth - 2 * STRIP_PADDING - rightInset - NEW_TAB_BUTTON_WIDTH);
  const share = Math.floor(room / Math.max(1, tabCount)) - TAB_GAP;
  return Math.max(TAB_MIN_WIDTH, Math.min(TAB_MAX_WIDTH, share));
}

export function paneTabAffordances({
  driver,
  active,
  tabWidth,
}: Pick<PaneTabRow, 'driver'> & { active: boolean; tabWidth: number }) {
  return {
    showTitle: tabWidth >= TITLE_MIN_TAB_WIDTH,
    showClose: active || tabWidth >= CLOSE_MIN_TAB_WIDTH,
    showDriverBadge: driver === 'agent',
  };
}

/** Whether a tab can be shown in full screen, and isn't yet. */
export function paneFullscreenViewAvailable(
  tab: PaneTabRow | undefined,
  presentation: PanePresentation | undefined,
): tab is PaneTabRow {
  if (!tab || tab.pending || tab.kind.type !== 'web' || !tab.targetId) return false;
  return !(presentation?.mode === 'fullscreen' && presentation.tabId === tab.tabId);
}

/** The index of the suggestion that an arrow key selects, where -1 means none. */
export function nextSuggestion(key: 'ArrowDown' | 'ArrowUp', selected: number, count: number): number {
  if (key === 'ArrowDown') return (selected + 1) % count;
  return selected <= 0 ? count - 1 : selected - 1;
}
