/** The ways out of the pages that open from a conversation. */
import { type Href, router, useNavigation, useRoute } from 'expo-router';
import { NAV_PANEL_ROUTES } from './stack/navRouteKinds';

/** Gives an action: one step back, or to `fallback` where there is nothing to go back to. */
export function useNavBack(fallback?: Href): () => void {
  const navigation = useNavigation();
  const { key } = useRoute();
  return () => {
    // What it waited for may end after the page has gone.
    if (!navigation.getState()?.routes.some((route) => route.key === key)) return;
    if (router.canGoBack()) router.back();
    else if (fallback) router.replace(fallback);
  };
}

/**
 * Gives an action for a page that has done its work: back, if it is still in front. By the time a machine has answered,
 * the user may have left it, or opened another page from it. `pages` also takes those below that have nothing to show now.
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

/** Gives an action: back to the conversation, past all that has opened from it. */
export function useDismissPanels(): () => void {
  const navigation = useNavigation();
  return () => {
    const count = countTopPanels(navigation.getState()?.routes.map(({ name }) => name) ?? []);
    if (count > 0) router.dismiss(count);
    else if (router.canGoBack()) router.back();
  };
}

/** How many routes of the stack, given from its bottom, have opened from the conversation below them. */
export function countTopPanels(names: readonly string[]): number {
  const lastOther = names.findLastIndex((name) => !NAV_PANEL_ROUTES.has(name));
  // Something must stay at the bottom.
  return names.length - Math.max(1, lastOther + 1);
}
