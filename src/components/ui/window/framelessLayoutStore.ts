/** Where the content column touches the window's edges, for the bars that must keep clear of the window's controls. */
import { create } from 'zustand';
import { shallow } from 'zustand/shallow';

export type SystemCorner = {
  /** What the window keeps clear at each side by itself. */
  safeLeft: number;
  safeRight: number;
  /** What its rounded corner needs at each side. */
  cornerLeft: number;
  cornerRight: number;
  /** The window covers the screen and has no rounded corners. */
  fillsScreen: boolean;
};

type FramelessLayoutState = {
  contentAtWindowLeft: boolean;
  contentAtWindowRight: boolean;
  sidebarToggleAtContentLeft: boolean;
  /** Null while unknown. */
  systemCorner: SystemCorner | null;
  setContentEdges(atLeft: boolean, atRight: boolean): void;
  setSidebarToggleAtContentLeft(atLeft: boolean): void;
  setSystemCorner(corner: SystemCorner | null): void;
};

export const useFramelessLayoutStore = create<FramelessLayoutState>()((set) => {
  // The shell writes after each of its layouts, most of which change nothing here.
  const change = (part: Partial<FramelessLayoutState>) =>
    set((held) => (shallow({ ...held, ...part }, held) ? held : part));
  return {
    contentAtWindowLeft: false,
    contentAtWindowRight: true,
    sidebarToggleAtContentLeft: false,
    systemCorner: null,
    setContentEdges: (contentAtWindowLeft, contentAtWindowRight) =>
      change({ contentAtWindowLeft, contentAtWindowRight }),
    setSidebarToggleAtContentLeft: (sidebarToggleAtContentLeft) => change({ sidebarToggleAtContentLeft }),
    setSystemCorner: (systemCorner) =>
      set((held) => (shallow(held.systemCorner, systemCorner) ? held : { systemCorner })),
  };
});
