/** The sync engine for whoever stands before it: the sign-in screen does without its weight. */
import type { AuthCredentials } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { loadTexts } from '@/text';
import { lazyModule } from '@/utils/lazyModule';

/** With it come the texts of the home, which it fills with data. */
export const engine = lazyModule('the sync engine', async () => {
  const [sync] = await Promise.all([import(/* webpackChunkName: 'home' */ '../sync'), loadTexts('home')]);
  return sync;
});

/** Also ahead of its use, so that nobody waits for it then. */
export function loadSync() {
  return engine.load();
}

/** Whoever is signed in, or has a daemon beside the app, starts on the home and not on the sign-in screen. */
export function startsOnHome(): boolean {
  return !!TokenStorage.peekCredentials() || hasLocalDaemon();
}

// It comes while the first bundle still runs. The start asks for it again and tells when it can't be had.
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
