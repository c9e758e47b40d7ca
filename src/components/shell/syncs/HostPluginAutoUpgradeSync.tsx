/** Installs and upgrades the managed plugins of this computer once after the start. */
import { useEffect } from 'react';
import { autoInstallAndUpgradeManagedHostPlugins } from '@/sync/hostPlugins/autoInstall';
import { machineListHostPluginsWithCatalog } from '@/sync/hostPlugins/machinePlugins';
import { getServerUrl } from '@/sync/server/serverConfig';
import { getLocalHostInfo } from '@/sync/socket/localHost';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

const LOCAL_HOST_WAIT_MS = 5_000;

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
  const { plugins, error } = await machineListHostPluginsWithCatalog(machineId, undefined, { serverUrl });
  if (signal.aborted) return;
  if (error) throw new Error(error);
  const changed = await autoInstallAndUpgradeManagedHostPlugins(
    machineId,
    plugins,
    serverUrl,
    new Set(),
    platform,
  );
  if (changed.length > 0) frontendLog(`[hostPlugins] startup auto-upgraded: ${changed.join(', ')}`);
}
