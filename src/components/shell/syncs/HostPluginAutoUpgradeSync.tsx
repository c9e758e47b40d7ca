/** Installs and upgrades the managed plugins of this computer once after the start. */
import { useEffect } from 'react';
import { autoInstallAndUpgradeManagedHostPlugins } from '@/sync/hostPlugins/autoInstall';
import { machineListHostPlugins, machineListHostPluginsWithCatalog } from '@/sync/hostPlugins/machinePlugins';
import { getServerUrl } from '@/sync/server/serverConfig';
import { getLocalHostInfo } from '@/sync/socket/localHost';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

const LOCAL_HOST_WAIT_MS = 5_000;

/** What has been tried since the app was started: a second sign-in doesn't try it again. */
const attempts = new Set<string>();

export function HostPluginAutoUpgradeSync() {
  useEffect(() => {
    const mounted = new AbortController();
    upgradeLocalPlugins(mounted.signal).catch((error) =>
      frontendLog(`[hostPlugins] startup auto-upgrade failed: ${errorText(error)}`, 'warn'),
    );
    return () => mounted.abort();
  }, []);
  return null;
}

async function upgradeLocalPlugins(signal: AbortSignal): Promise<void> {
  const host = await getLocalHostInfo({ waitMs: LOCAL_HOST_WAIT_MS }).catch(() => null);
  if (!host?.machineId || signal.aborted) return;
  const { machineId, platform } = host;
  const serverUrl = getServerUrl();
  // The merged list doesn't wait for a machine that is still starting, and takes it for one without plugins: all that
  // are managed would be installed anew.
  const { error } = await machineListHostPlugins(machineId);
  if (error) throw new Error(error);
  const { plugins } = await machineListHostPluginsWithCatalog(machineId, undefined, { serverUrl });
  if (signal.aborted) return;
  const changed = await autoInstallAndUpgradeManagedHostPlugins(
    machineId,
    plugins,
    serverUrl,
    attempts,
    platform,
  );
  if (changed.length > 0) frontendLog(`[hostPlugins] startup auto-upgraded: ${changed.join(', ')}`);
}
