import { create } from 'zustand';

type DesktopChrome = {
  /** Whether the user has hidden the context column beside persona conversations, until the next start of the app. */
  railHidden: boolean;
  setRailHidden(hidden: boolean): void;
  /**
   * Whether the home shows personas. The home writes it: the shell is mounted before the sign-in, and would
   * otherwise load the modules that decide this.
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
