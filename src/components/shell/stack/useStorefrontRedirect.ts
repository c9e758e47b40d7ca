import { router, usePathname } from 'expo-router';
import { useEffect } from 'react';
import { isRouteHiddenOnStorefront } from '@/config/storefrontPolicy';

/** Who comes by a link to a screen that the store's build leaves out is taken home, with no way back to it. */
export function useStorefrontRedirect() {
  const path = usePathname();
  useEffect(() => {
    if (isRouteHiddenOnStorefront(path)) router.dismissTo('/');
  }, [path]);
}
