/**
 * Views for users with access. They are separate bundles, so that the sign-in screen loads neither them nor
 * the engine.
 */
import type { ComponentType } from 'react';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { onDemand, useViewSource, type ViewSource } from '@/components/ui/onDemand';
import { useFirstScreenWaits } from '@/hooks/useFirstScreenWaits';
import { reloadApp } from '@/platform/reloadApp';
import { startsOnHome } from '@/sync/engine/lazySync';

const loadHome = (): Promise<ComponentType> =>
  import(/* webpackChunkName: 'home' */ './home/SignedInHome').then(
    ({ SignedInHome }) => SignedInHome,
    // Without this, the window would stay empty.
    (error: unknown) => () => <LoadErrorState error={error} onRetry={reloadApp} />,
  );
const loadSidebar = async () => (await import(/* webpackChunkName: 'home' */ './SidebarView')).SidebarView;

const home: ViewSource<object> = { load: loadHome };

export const LoadedSidebarView = onDemand(loadSidebar);

export function LoadedHome() {
  const SignedInHome = useViewSource(home);
  useFirstScreenWaits(!SignedInHome);
  return SignedInHome && <SignedInHome />;
}

// The bundles load while the app is still starting. If that fails, rendering the views tries again and
// reports the failure.
if (startsOnHome()) void Promise.allSettled([loadHome(), loadSidebar()]);
