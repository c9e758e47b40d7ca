import { router, useLocalSearchParams, useNavigation, usePathname } from 'expo-router';

export type RouteDetail = { id: string | null; open: (id: string) => void; close: () => void };

/** A detail view whose id stands in a parameter of the route: it is an entry of its own, which going back closes. */
export function useRouteDetail(name: string): RouteDetail {
  const params = useLocalSearchParams();
  const pathname = usePathname();
  const navigation = useNavigation();
  const value = params[name];
  return {
    id: typeof value === 'string' && value ? value : null,
    open: (id) => {
      const texts = Object.entries(params).filter(([, text]) => typeof text === 'string');
      router.push({ pathname, params: { ...Object.fromEntries(texts), [name]: id } });
    },
    close: () => {
      if (navigation.canGoBack()) router.back();
      else router.setParams({ [name]: undefined });
    },
  };
}
