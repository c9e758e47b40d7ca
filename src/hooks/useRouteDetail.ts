import { router, useLocalSearchParams, useNavigation, usePathname } from 'expo-router';
import { useEffect, useRef } from 'react';
import { textOf } from '@/utils/json';
import { useScreenInFront } from './useScreenActive';

export type RouteDetail = {
  id: string | null;
  /** The other parameters of the route stay, but for `changes`. */
  open: (id: string, changes?: Record<string, string>) => void;
  close: () => void;
};

/**
 * Ids that were opened from a list since the app started. Going back from any other would lead to the home, not to its
 * list.
 */
const openedFromList = new Set<string>();

/** A detail view whose id stands in a parameter of the route: it is an entry of its own, which going back closes. */
export function useRouteDetail(name: string): RouteDetail {
  const params = useLocalSearchParams();
  const pathname = usePathname();
  const navigation = useNavigation();
  const id = textOf(params[name]) || null;
  return {
    id,
    open: (next, changes) => {
      const texts = Object.entries(params).filter(([, text]) => typeof text === 'string');
      pushRouteDetail(pathname, name, next, { ...Object.fromEntries(texts), ...changes });
    },
    close: () => {
      if (id && openedFromList.has(id) && navigation.canGoBack()) router.back();
      else router.setParams({ [name]: undefined });
    },
  };
}

/**
 * Closes the details, but only once. Deleting an item closes them, and so does its removal from the list: going back
 * twice would leave the page.
 */
export function useCloseOnce({ id, close }: RouteDetail, isGone: boolean): () => void {
  const isInFront = useScreenInFront();
  const closed = useRef<string | null>(null);
  /**
   * The id on screen, or null once the user has left the details. A deletion may end after that, when going back would
   * close another screen.
   */
  const shown = useRef<string | null>(null);
  const closeOnce = () => {
    if (!id || shown.current !== id || closed.current === id) return;
    closed.current = id;
    close();
  };
  useEffect(() => {
    shown.current = isInFront ? id : null;
    if (!id) closed.current = null;
    else if (isGone) closeOnce();
  });
  useEffect(
    () => () => {
      shown.current = null;
    },
    [],
  );
  return closeOnce;
}

/** Opens details from a list on another route. */
export function pushRouteDetail(
  pathname: string,
  name: string,
  id: string,
  params: Record<string, string | string[] | undefined> = {},
): void {
  openedFromList.add(id);
  router.push({ pathname, params: { ...params, [name]: id } });
}
