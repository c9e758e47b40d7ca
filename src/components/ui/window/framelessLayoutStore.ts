/** Which edges of the window the content column touches, for the bars that must keep clear of the window's controls. */
import { create } from 'zustand';
import { shallow } from 'zustand/shallow';

export type SystemCorner = {
  /** The inset that the window itself applies at each side. */
  safeLeft: number;
  safeRight: number;
  /** The inset that its rounded corner needs at each side. */
  cornerLeft: number;
  cornerRight: number;
  /** Whether the window covers the screen, and so has no rounded corners. */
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
  // The shell writes after each of its layouts, and most of these writes change nothing here.
  const change = (part: Partial<FramelessLayoutState>) =>
    set((current) => (shallow({ ...current, ...part }, current) ? current : part));
  return {
    contentAtWindowLeft: false,
    contentAtWindowRight: true,
    sidebarToggleAtContentLeft: false,
    systemCorner: null,
    setContentEdges: (contentAtWindowLeft, contentAtWindowRight) =>
      change({ contentAtWindowLeft, contentAtWindowRight }),
    setSidebarToggleAtContentLeft: (sidebarToggleAtContentLeft) => change({ sidebarToggleAtContentLeft }),
    setSystemCorner: (systemCorner) =>
      set((current) => (shallow(current.systemCorner, systemCorner) ? current : { systemCorner })),
  };
});
