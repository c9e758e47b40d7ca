import { create } from 'zustand';

type DesktopChrome = {
  /** The user has hidden the column of context beside persona conversations, until the app starts again. */
  railHidden: boolean;
  setRailHidden(hidden: boolean): void;
  /**
   * Whether the home shows personas. The home tells: the shell stands before anyone has signed in, and would otherwise
   * load all that it takes to know.
   */
  wobbaLive: boolean;
  setWobbaLive(live: boolean): void;
};

export const useWobbaDesktopChrome = create<DesktopChrome>()((set) => ({
  railHidden: false,
  setRailHidden: (railHidden) => set({ railHidden }),
  wobbaLive: true,
  setWobbaLive: (wobbaLive) => set({ wobbaLive }),
}));
