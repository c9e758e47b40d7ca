/** The browser pane beside a conversation. Today nothing opens it, as on a computer that has none. */
import { create } from 'zustand';

type BrowserPaneState = {
  open: boolean;
  /** By the user, and not by an agent that drives it. */
  userOpened: boolean;
  /** The conversation that it belongs to. */
  activeSessionId: string | null;
  /** 0 until the user has chosen one. */
  width: number;
  setWidth(width: number): void;
};

export const useCefBrowserPaneStore = create<BrowserPaneState>()((set) => ({
  open: false,
  userOpened: false,
  activeSessionId: null,
  width: 0,
  setWidth: (width) => set({ width }),
}));
