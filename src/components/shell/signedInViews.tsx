/** What only those see who have access. The sign-in screen does without its weight, and without the engine's. */
import type { ComponentType } from 'react';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { onDemand, useViewSource, type ViewSource } from '@/components/ui/onDemand';
import { useFirstScreenWaits } from '@/hooks/useFirstScreenWaits';
import { reloadApp } from '@/platform/reloadApp';
import { startsOnHome } from '@/sync/engine/lazySync';

const loadHome = (): Promise<ComponentType> =>
  import(/* webpackChunkName: 'home' */ './home/SignedInHome').then(
    ({ SignedInHome }) => SignedInHome,
    // Without it the window would stay empty.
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

// They come while the start is still under way. Drawing them asks again, and tells of a failure.
if (startsOnHome()) void Promise.allSettled([loadHome(), loadSidebar()]);
