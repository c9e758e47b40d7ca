/** Ways to leave the pages that open from a conversation. */
import { type Href, router, useNavigation, useRoute } from 'expo-router';
import { NAV_PANEL_ROUTES } from './navRouteKinds';

/** Returns a function that goes one step back, or to `fallback` if there is nothing to go back to. */
export function useNavBack(fallback?: Href): () => void {
  const navigation = useNavigation();
  const { key } = useRoute();
  return () => {
    // An asynchronous caller may finish after the page has closed.
    if (!navigation.getState()?.routes.some((route) => route.key === key)) return;
    if (router.canGoBack()) router.back();
    else if (fallback) router.replace(fallback);
  };
}

/**
 * Returns a function for a page that has done its work, which goes back if the page is still in front. By the
 * time a machine has answered, the user may have left it or opened another page from it. `pages` is greater
 * than 1 if pages below have nothing to show any more either.
 */
export function useLeavePage(fallback?: Href, pages = 1): () => void {
  const navigation = useNavigation();
  const goBack = useNavBack(fallback);
  return () => {
    if (!navigation.isFocused()) return;
    if (pages > 1 && router.canDismiss()) router.dismiss(pages);
    else goBack();
  };
}

/** Returns a function that goes back to the conversation and closes all pages that have opened from it. */
export function useDismissPanels(): () => void {
  const navigation = useNavigation();
  return () => {
    const count = countTopPanels(navigation.getState()?.routes.map(({ name }) => name) ?? []);
    if (count > 0) router.dismiss(count);
    else if (router.canGoBack()) router.back();
  };
}

/**
 * Counts the topmost routes that have opened from the conversation below them. `names` begins at the bottom
 * of the stack.
 */
export function countTopPanels(names: readonly string[]): number {
  const lastOther = names.findLastIndex((name) => !NAV_PANEL_ROUTES.has(name));
  // The lowest route must stay.
  return names.length - Math.max(1, lastOther + 1);
}
