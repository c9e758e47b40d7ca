/** Runs the start of the app, and runs it again when the server changes or somebody asks for another try. */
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
  /** What went wrong, when the start did not come to its end. */
  failure: string | null;
};

/** A run that is no longer the current one starts no engine: what it has read may be another server's. */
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
  // Whoever signs in should not wait for the engine. When it can't be had now, the sign-in asks for it again.
  else idleTask(() => void loadSync().catch(() => {}));
}

/** The engine forgets an account only with a reload; local mode would show the last server's machines and conversations. */
async function startLocalMode(credentials: AuthCredentials | null): Promise<void> {
  const { sync } = await loadSync();
  if (credentials || sync.getAccountId() === null) return syncInitLocalMode(credentials);
  await authPorts.reloadApp();
  return untilReloaded();
}

/** A page lives on for a moment after it was told to reload, and goes on waiting meanwhile. */
function untilReloaded(): Promise<never> {
  return new Promise(() => {});
}

export function useBootResult(): { result: BootResult | null; restart: () => void } {
  const [generation, setGeneration] = useState(0);

  const restart = useCallback(() => setGeneration((held) => held + 1), []);

  useEffect(
    () =>
      subscribeServerConfig(() => {
        _clearServerEditionCache();
        // The socket would stay with the last server, and requests would take the next one's token there.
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
