/** Installs and upgrades the managed plugins of this computer once after the start. */
import { useEffect } from 'react';
import { autoInstallAndUpgradeManagedHostPlugins } from '@/sync/hostPlugins/autoInstall';
import { machineListHostPluginsWithCatalog } from '@/sync/hostPlugins/machinePlugins';
import { installedHostPlugins } from '@/sync/hostPlugins/queryCache';
import { getServerUrl } from '@/sync/server/serverConfig';
import { getLocalHostInfo } from '@/sync/socket/localHost';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

const LOCAL_HOST_WAIT_MS = 5_000;

/** The attempts since the app was started, so that a second sign-in doesn't repeat them. */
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
  // This waits for the machine. The merged list would treat one that is still starting as a machine without
  // plugins, and all managed plugins would be installed again.
  await installedHostPlugins.read(machineId);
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
