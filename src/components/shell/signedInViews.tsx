/** What only those see who have access. The sign-in screen does without its weight, and without the engine's. */
import type { ComponentType } from 'react';
import { TokenStorage } from '@/auth/tokenStorage';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { onDemand } from '@/components/ui/onDemand';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { reloadApp } from '@/platform/reloadApp';

const loadHome = (): Promise<ComponentType> =>
  import('./home/SignedInHome').then(
    ({ SignedInHome }) => SignedInHome,
    // Without it the window would stay empty.
    (error: unknown) => () => <LoadErrorState error={error} onRetry={reloadApp} />,
  );
const loadSidebar = async () => (await import('./SidebarView')).SidebarView;

export const LoadedHome = onDemand(loadHome);
export const LoadedSidebarView = onDemand(loadSidebar);

// They come while the start is still under way. Drawing them asks again, and tells of a failure.
if (TokenStorage.peekCredentials() || hasLocalDaemon()) void Promise.allSettled([loadHome(), loadSidebar()]);
