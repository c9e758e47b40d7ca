/** Starts the app, and starts it again when the server changes or another try is requested. */
import { useCallback, useEffect, useState } from 'react';
import { authPorts } from '@/auth/authPorts';
import type { AuthCredentials } from '@/auth/credentials';
import { restoreAccount } from '@/auth/signInOut';
import { TokenStorage } from '@/auth/tokenStorage';
import { isDesktopLocalModeEnabled } from '@/config/localMode';
import { isCloudSyncEnabled } from '@/config/runtimeCapabilities';
import { _clearServerEditionCache } from '@/config/serverEdition';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { loadSync, syncInitLocalMode, syncRestore } from '@/sync/engine/lazySync';
import { waitForLocalDaemon } from '@/sync/localDaemonGate';
import { subscribeServerConfig } from '@/sync/server/serverConfig';
import { textsReady } from '@/text';
import { errorText, failureText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { idleTask } from '@/utils/whenIdle';
import {
  type BootMode,
  isLocalModeBoot,
  resolveBootMode,
  resolveStartupFailure,
  startupFailureLogMessage,
} from './bootMode';
import { loadFonts } from './loadFonts';

export type BootResult = {
  credentials: AuthCredentials | null;
  localMode: boolean;
  /** Describes why the start has failed; null if it succeeded. */
  failure: string | null;
};

/** A run that has been superseded starts no engine, since its credentials may belong to another server. */
export async function runBoot(isCurrent: () => boolean): Promise<BootResult> {
  let credentials: AuthCredentials | null = null;
  let localMode = false;
  try {
    const looks = Promise.all([loadFonts(), textsReady()]);
    await waitForLocalDaemon();
    credentials = await TokenStorage.getCredentials();
    if (credentials && isCurrent() && !(await restoreAccount(credentials))) return untilReloaded();
    const mode = resolveBootMode({
      hasCredentials: credentials !== null,
      cloudSync: isCloudSyncEnabled(),
      localModeEligible: isDesktopLocalModeEnabled(),
    });
    localMode = isLocalModeBoot(mode);
    await Promise.all([looks, isCurrent() && startSync(mode, credentials)]);
    return { credentials, localMode, failure: null };
  } catch (error) {
    const outcome = resolveStartupFailure({ credentials, localMode });
    frontendLog(`${startupFailureLogMessage(outcome)} ${errorText(error)}`, 'warn');
    return {
      credentials: outcome.credentials,
      localMode: outcome.localMode,
      failure: failureText(error),
    };
  }
}

async function startSync(mode: BootMode, credentials: AuthCredentials | null): Promise<void> {
  if (mode === 'cloud-restore' && credentials) await syncRestore(credentials);
  else if (mode === 'local-mode') await startLocalMode(credentials);
  // The engine loads early, so that signing in needn't wait for it. If that fails, the sign-in loads it.
  else idleTask(() => void loadSync().catch(() => {}));
}

/**
 * Only a reload makes the engine forget an account. Otherwise, local mode would show the machines and
 * conversations of the last server.
 */
async function startLocalMode(credentials: AuthCredentials | null): Promise<void> {
  const { sync } = await loadSync();
  if (credentials || sync.getAccountId() === null) return syncInitLocalMode(credentials);
  await authPorts.reloadApp();
  return untilReloaded();
}

/** Never settles: the page lives on for a moment after a reload was requested. */
function untilReloaded(): Promise<never> {
  return new Promise(() => {});
}

export function useBootResult(): { result: BootResult | null; restart: () => void } {
  const [generation, setGeneration] = useState(0);

  const restart = useCallback(() => setGeneration((current) => current + 1), []);

  useEffect(
    () =>
      subscribeServerConfig(() => {
        _clearServerEditionCache();
        // The socket would otherwise stay connected to the last server, and requests would send it the next
        // server's token.
        authPorts.syncSetLocalModeCredentials(null);
        restart();
      }),
    [restart],
  );

  const { data } = useKeyedLoad(generation, (_generation, { signal }) => runBoot(() => !signal.aborted), {
    deadlineMs: null,
  });

  return { result: data ?? null, restart };
}
