import { router, usePathname } from 'expo-router';
import { useEffect } from 'react';
import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';

/**
 * Redirects a link to the home if it leads to a screen that the store's build leaves out. Going back doesn't
 * return to it.
 */
export function useStorefrontRedirect() {
  const path = usePathname();
  useEffect(() => {
    if (isRouteHiddenOnStorefront(path)) router.dismissTo('/');
  }, [path]);
}
