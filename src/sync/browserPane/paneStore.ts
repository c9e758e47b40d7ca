/**
 * The browser pane beside each conversation.
 * STAND-IN: nothing opens one yet, as on a computer that has none.
 */
import { create } from 'zustand';

/** A page in the pane. `pending` ones are not confirmed by the host yet. */
export type PaneTabRow = {
  tabId: string;
  url?: string;
  title?: string;
  /** Its place among the pane's tabs. */
  order?: number;
  pending?: boolean;
  driver?: 'agent' | 'user';
  kind?: { type: string };
  state?: { type: string };
};

export type SessionPaneState = {
  open: boolean;
  tabs: readonly PaneTabRow[];
  activeTabId?: string | null;
  /** Tabs whose pages the host has put to sleep. */
  suspended: readonly { tabId: string }[];
};

type BrowserPaneState = {
  open: boolean;
  /** By the user, and not by an agent that drives it. */
  userOpened: boolean;
  /** The conversation that it belongs to. */
  activeSessionId: string | null;
  /** 0 until the user has chosen one. */
  width: number;
  bySessionId: ReadonlyMap<string, SessionPaneState>;
  setWidth(width: number): void;
};

export const useCefBrowserPaneStore = create<BrowserPaneState>()((set) => ({
  open: false,
  userOpened: false,
  activeSessionId: null,
  width: 0,
  bySessionId: new Map(),
  setWidth: (width) => set({ width }),
}));

/** Whether a conversation wants its pane open, also while another one is in front. */
export function useIsBrowserPaneOpen(sessionId: string): boolean {
  return useCefBrowserPaneStore(({ bySessionId }) => bySessionId.get(sessionId)?.open ?? false);
}

const NO_TABS: readonly PaneTabRow[] = [];

export const confirmedTabs = (tabs: readonly PaneTabRow[] = NO_TABS) =>
  tabs.filter(({ pending }) => !pending);

export function confirmedActiveTabId(pane: SessionPaneState | undefined): string | null {
  return confirmedTabs(pane?.tabs).find(({ tabId }) => tabId === pane?.activeTabId)?.tabId ?? null;
}
