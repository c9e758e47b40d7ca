/**
 * Returns from the settings to the page from which they were opened. Beside the sidebar, the settings replace
 * that page in the stack, and only the home lies beneath.
 */
import { router, useNavigation, useUnstableGlobalHref } from 'expo-router';
import { useEffect } from 'react';
import { leaveEntries, takeBackMove } from '@/components/navigation/backTrail';
import { isDesktopSettingsSidebarRoute } from '@/components/wobba/desktop/desktopShellState';
import { catchBack } from '@/platform/caughtBack';
import { currentRoute } from '@/utils/currentRoute';

const HOME = '/';
let lastPage = HOME;
let pageBefore = HOME;
/** Whether the settings have replaced the page before them in the stack. */
let isPageGone = false;
/** How many further settings pages are open on top of the first one. */
let furtherPages = () => 0;

/** Call this in a view that is mounted beside every page of a wide window. */
export function useNotePages(): void {
  const href = useUnstableGlobalHref();
  useEffect(() => {
    if (!isDesktopSettingsSidebarRoute(href)) lastPage = href;
  }, [href]);
}

/** Call this after a switch of machines, since the page belongs to the previous one. */
export function forgetPageBeforeSettings(): void {
  lastPage = HOME;
  pageBefore = HOME;
}

export function leaveSettings(): void {
  // This goes back to the home beneath, since replacing this page would mount a second one.
  const leave = () => router.dismissTo(pageBefore);
  leaveEntries(furtherPages(), () => (isPageGone ? takeBackMove(leave) : leave()));
}

type AppStack = { getState(): { routes: readonly { name: string; state?: { index?: number } }[] } };

/** Call this in the layout of the settings. */
export function useWayOutOfSettings(): void {
  const stack = useNavigation<AppStack>();
  useEffect(() => {
    pageBefore = lastPage;
    isPageGone = stack.getState().routes.at(-2)?.name === 'index' && !/^\/(\?|$)/.test(pageBefore);
    furtherPages = () => stack.getState().routes.at(-1)?.state?.index ?? 0;
    // Further settings pages go back to the previous one.
    const isAtFirstPage = () => isDesktopSettingsSidebarRoute(currentRoute()) && furtherPages() === 0;
    if (isPageGone) catchBack(isAtFirstPage, leaveSettings);
  }, [stack]);
}
