/** The tabs of the phone's home. */
import { create } from 'zustand';

export type WobbaTab = 'home' | 'inbox' | 'scheduled' | 'ideas';

type Todos<Todo> = readonly Todo[] | null | undefined;

const BADGE_MAX = 99;

export const useWobbaTabStore = create<{ tab: WobbaTab; setTab(tab: WobbaTab): void }>()((set) => ({
  tab: 'home',
  setTab: (tab) => set((state) => (state.tab === tab ? state : { tab })),
}));

export function wobbaTabsFor(inboxHidden: boolean): readonly WobbaTab[] {
  return inboxHidden ? ['home', 'scheduled', 'ideas'] : ['home', 'inbox', 'scheduled', 'ideas'];
}

export function resolveWobbaTab(tab: WobbaTab, tabs: readonly WobbaTab[]): WobbaTab {
  return tabs.includes(tab) ? tab : 'home';
}

export function groupWobbaTodos<Todo extends { status: string }>(todos: Todos<Todo>) {
  const all = todos ?? [];
  return {
    inProgress: all.filter(({ status }) => status === 'in_progress'),
    pending: all.filter(({ status }) => status !== 'in_progress' && status !== 'completed'),
    completed: all.filter(({ status }) => status === 'completed'),
  };
}

/** Returns the number of open todos. */
export function wobbaTodoBadgeLabel(todos: Todos<{ status: string }>): string | null {
  const open = todos?.filter(({ status }) => status !== 'completed').length ?? 0;
  if (open === 0) return null;
  return open > BADGE_MAX ? `${BADGE_MAX}+` : String(open);
}
