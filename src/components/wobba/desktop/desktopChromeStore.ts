import { create } from 'zustand';

/** Whether the user has hidden the column of context beside persona conversations, until the app starts again. */
export const useWobbaDesktopChrome = create<{ railHidden: boolean; setRailHidden(hidden: boolean): void }>()(
  (set) => ({
    railHidden: false,
    setRailHidden: (railHidden) => set({ railHidden }),
  }),
);
