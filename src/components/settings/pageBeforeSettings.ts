/**
 * Returns from the settings to the page from which they were opened. Beside the sidebar, the settings replace
 * that page in the stack, and only the home lies beneath.
 */
import { router, useNavigation, useUnstableGlobalHref } from 'expo-router';
import { useEffect } from 'react';
import { isDesktopSettingsSidebarRoute } from '@/components/wobba/desktop/desktopShellState';
import { catchBack } from '@/platform/caughtBack';
import { currentRoute } from '@/utils/currentRoute';

const HOME = '/';
/** After this delay, the router has written its own entry to the browser's history. */
const OPENED_AFTER_MS = 300;

let lastPage = HOME;
let pageBefore = HOME;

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
  router.dismissTo(pageBefore);
}

type AppStack = { getState(): { routes: readonly { name: string; state?: { index?: number } }[] } };

/** Call this in the layout of the settings. */
export function useWayOutOfSettings(): void {
  const stack = useNavigation<AppStack>();
  useEffect(() => {
    pageBefore = lastPage;
    const isPageGone = stack.getState().routes.at(-2)?.name === 'index' && !/^\/(\?|$)/.test(pageBefore);
    if (!isPageGone) return;
    // Further settings pages go back to the previous one.
    const isAtFirstPage = () =>
      isDesktopSettingsSidebarRoute(currentRoute()) && !stack.getState().routes.at(-1)?.state?.index;
    const timer = setTimeout(
      () => isAtFirstPage() && catchBack(isAtFirstPage, leaveSettings),
      OPENED_AFTER_MS,
    );
    return () => clearTimeout(timer);
  }, [stack]);
}
