/**
 * Leads from the settings back to the page that they were opened from. Beside the sidebar they take that page's place in
 * the stack, and only the home still lies beneath.
 */
import { router, useNavigation, useUnstableGlobalHref } from 'expo-router';
import { useEffect } from 'react';
import { isDesktopSettingsSidebarRoute } from '@/components/wobba/desktop/desktopShellState';
import { catchBack } from '@/platform/caughtBack';
import { currentRoute } from '@/utils/currentRoute';

const HOME = '/';
/** By then the router has written its own entry into the browser's history. */
const OPENED_AFTER_MS = 300;

let lastPage = HOME;
let pageBefore = HOME;

/** For a view that every page of a wide window has beside it. */
export function useNotePages(): void {
  const href = useUnstableGlobalHref();
  useEffect(() => {
    if (!isDesktopSettingsSidebarRoute(href)) lastPage = href;
  }, [href]);
}

/** After a switch of machines, the page would show nothing that is there. */
export function forgetPageBeforeSettings(): void {
  lastPage = HOME;
  pageBefore = HOME;
}

export function leaveSettings(): void {
  // What still lies beneath is gone back to: to replace this page by the home would mount a second one.
  router.dismissTo(pageBefore);
}

type AppStack = { getState(): { routes: readonly { name: string; state?: { index?: number } }[] } };

/** For the settings, while they are open. */
export function useWayOutOfSettings(): void {
  const stack = useNavigation<AppStack>();
  useEffect(() => {
    pageBefore = lastPage;
    const isPageGone = stack.getState().routes.at(-2)?.name === 'index' && !/^\/(\?|$)/.test(pageBefore);
    if (!isPageGone) return;
    // A later page of theirs leads back to the one before.
    const isAtFirstPage = () =>
      isDesktopSettingsSidebarRoute(currentRoute()) && !stack.getState().routes.at(-1)?.state?.index;
    const timer = setTimeout(
      () => isAtFirstPage() && catchBack(isAtFirstPage, leaveSettings),
      OPENED_AFTER_MS,
    );
    return () => clearTimeout(timer);
  }, [stack]);
}
