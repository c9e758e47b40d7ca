/** The browser pane beside each conversation, as far as this window knows it. Its host decides about the tabs. */
import { create } from 'zustand';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { onWindowRecordsCleared } from '../settings/windowRecords';
import { CEF_PANE_DEFAULT_WIDTH, clampPaneWidth } from './paneMetrics';
import { loadPaneState, persistPaneState } from './paneStorage';
import {
  confirmedTabs,
  type PanePresentation,
  type PaneTabFailure,
  type PaneTabRow,
  type SuspendedPaneTab,
} from './paneTabs';

export type SessionPaneState = {
  /** The conversation wants its pane open, also while another one is on screen. */
  open: boolean;
  width: number;
  activeTabId?: string;
  /** First those that the host has confirmed, then the pending ones. */
  tabs: readonly PaneTabRow[];
  closedTabIds: readonly string[];
  failed: readonly PaneTabFailure[];
  suspended: readonly SuspendedPaneTab[];
  /** Unknown at first. */
  presentation?: PanePresentation;
};

type BrowserPaneState = {
  /** The conversation whose pane the window shows. */
  activeSessionId: string | null;
  /** This and `width` are those of the active conversation. */
  open: boolean;
  width: number;
  bySessionId: ReadonlyMap<string, SessionPaneState>;

  applyActiveSessionProjection(sessionId: string | null): void;
  /** Changes the active conversation. */
  setOpen(open: boolean): void;
  setSessionOpen(sessionId: string | null | undefined, open: boolean): void;
  /** Changes the active conversation. */
  setWidth(width: number): void;
  removeSession(sessionId: string): void;
};

let beforeRemoval = (_sessionId: string) => {};

/** Sets the function that cancels the work on a conversation's pane before the pane is removed. */
export function setPaneRemovalStep(step: (sessionId: string) => void): void {
  beforeRemoval = step;
}

export function defaultSessionPaneState(width = CEF_PANE_DEFAULT_WIDTH): SessionPaneState {
  return {
    open: false,
    width: clampPaneWidth(width),
    tabs: [],
    closedTabIds: [],
    failed: [],
    suspended: [],
  };
}

export const useCefBrowserPaneStore = create<BrowserPaneState>()((set, get) => {
  const change = (next: (state: BrowserPaneState) => Partial<BrowserPaneState>) => {
    set(next);
    persistPaneState(get());
  };

  return {
    activeSessionId: null,
    open: false,
    width: CEF_PANE_DEFAULT_WIDTH,
    bySessionId: new Map(
      Array.from(loadPaneState(), ([sessionId, { open, width }]) => [
        sessionId,
        { ...defaultSessionPaneState(width), open },
      ]),
    ),

    applyActiveSessionProjection: (sessionId) =>
      change(({ bySessionId, width }) => {
        if (!sessionId) return { activeSessionId: null, open: false, width: CEF_PANE_DEFAULT_WIDTH };
        const known = bySessionId.get(sessionId);
        const pane = known ?? defaultSessionPaneState(width);
        return {
          activeSessionId: sessionId,
          open: pane.open,
          width: pane.width,
          bySessionId: known ? bySessionId : withEntry(bySessionId, sessionId, pane),
        };
      }),

    setOpen: (open) =>
      change(({ activeSessionId, bySessionId, width }) => {
        if (!activeSessionId) return { open };
        const pane = bySessionId.get(activeSessionId) ?? defaultSessionPaneState(width);
        return { open, bySessionId: withEntry(bySessionId, activeSessionId, { ...pane, open, width }) };
      }),

    setSessionOpen: (sessionId, open) => {
      if (!sessionId) return;
      change(({ activeSessionId, bySessionId, width }) => {
        const pane = { ...(bySessionId.get(sessionId) ?? defaultSessionPaneState(width)), open };
        return {
          bySessionId: withEntry(bySessionId, sessionId, pane),
          ...(sessionId === activeSessionId && { open, width: pane.width }),
        };
      });
    },

    setWidth: (wanted) =>
      change(({ activeSessionId, bySessionId, open }) => {
        const width = clampPaneWidth(wanted);
        if (!activeSessionId) return { width };
        const pane = bySessionId.get(activeSessionId) ?? defaultSessionPaneState(width);
        return { width, bySessionId: withEntry(bySessionId, activeSessionId, { ...pane, open, width }) };
      }),

    removeSession: (sessionId) => {
      beforeRemoval(sessionId);
      if (!get().bySessionId.has(sessionId)) return;
      change(({ activeSessionId, bySessionId }) => ({
        bySessionId: withoutEntry(bySessionId, sessionId),
        ...(sessionId === activeSessionId && { open: false }),
      }));
    },
  };
});

onWindowRecordsCleared(() => useCefBrowserPaneStore.setState({ open: false, bySessionId: new Map() }));

export function getCefBrowserPaneState(): BrowserPaneState {
  return useCefBrowserPaneStore.getState();
}

/**
 * Changes a pane, and what the window shows if it is the active one. Undefined leaves everything as it is. The stored record
 * follows with its next write.
 */
export function changePane(
  sessionId: string,
  change: (pane: SessionPaneState) => SessionPaneState | undefined,
): void {
  const { activeSessionId, bySessionId, width } = getCefBrowserPaneState();
  const pane = change(bySessionId.get(sessionId) ?? defaultSessionPaneState(width));
  if (!pane) return;
  useCefBrowserPaneStore.setState({
    bySessionId: withEntry(bySessionId, sessionId, pane),
    ...(sessionId === activeSessionId && { open: pane.open, width: pane.width }),
  });
}

/** The same for a pane that may be gone by now. */
export function changeKnownPane(
  sessionId: string,
  change: (pane: SessionPaneState) => SessionPaneState | undefined,
): void {
  if (getCefBrowserPaneState().bySessionId.has(sessionId)) changePane(sessionId, change);
}

/** Whether a conversation wants its pane open, also while another one is in front. */
export function useIsBrowserPaneOpen(sessionId: string): boolean {
  return useCefBrowserPaneStore(({ bySessionId }) => bySessionId.get(sessionId)?.open ?? false);
}

export function useSessionWebPageCount(sessionId: string | null | undefined): number {
  return useCefBrowserPaneStore(({ bySessionId }) =>
    sessionId ? confirmedTabs(bySessionId.get(sessionId)?.tabs).length : 0,
  );
}
