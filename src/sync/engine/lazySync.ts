/** Loads the sync engine on demand, since the sign-in screen doesn't need it. */
import type { AuthCredentials } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { lazyModule } from '@/utils/lazyModule';

export const engine = lazyModule('the sync engine', () => import(/* webpackChunkName: 'home' */ '../sync'));

/** May be called ahead of the first use, which then needn't wait. */
export function loadSync() {
  return engine.load();
}

/** With stored credentials, or a daemon beside the app, the start leads to the home and not to the sign-in screen. */
export function startsOnHome(): boolean {
  return !!TokenStorage.peekCredentials() || hasLocalDaemon();
}

// Begins while the first bundle still runs. The start loads it again and reports a failure.
if (startsOnHome()) loadSync().catch(() => {});

export async function syncCreate(credentials: AuthCredentials): Promise<void> {
  return (await loadSync()).syncCreate(credentials);
}

export async function syncRestore(credentials: AuthCredentials): Promise<void> {
  return (await loadSync()).syncRestore(credentials);
}

export async function syncInitLocalMode(credentials: AuthCredentials | null): Promise<void> {
  return (await loadSync()).syncInitLocalMode(credentials);
}
