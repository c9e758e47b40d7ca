/** Installs and upgrades the plugins of a machine that need nobody's consent. */
import { chooseHostPluginArtifact, hostPluginHasPackageUpdate, latestHostPluginRelease } from './artifacts';
import type { HostPlugin } from './hostPlugin';
import { installLatestHostPluginPackage } from './installHostPlugin';

type Pass = {
  wants(plugin: HostPlugin): boolean;
  /** What is attempted; the release, its platform and its checksum are added. */
  attempt(plugin: HostPlugin): string;
};

const INSTALL: Pass = {
  wants: ({ autoInstall, installed }) => autoInstall === true && !installed,
  attempt: ({ id }) => `${id}:auto-install:`,
};

const UPGRADE: Pass = {
  wants: hostPluginHasPackageUpdate,
  attempt: ({ id, installedVersion }) => `${id}:${installedVersion}->`,
};

/**
 * One plugin after the other; gives the ids of those that succeeded. Nothing is tried twice with the same record of
 * `attempts`: a release that can't be installed would be downloaded again and again.
 */
export async function autoInstallAndUpgradeManagedHostPlugins(
  machineId: string,
  plugins: readonly HostPlugin[],
  serverUrl: string,
  attempts: Set<string> = new Set(),
  platform?: string,
): Promise<string[]> {
  const changed: string[] = [];
  for (const pass of [INSTALL, UPGRADE]) {
    for (const plugin of plugins) {
      const release = plugin.package && pass.wants(plugin) && latestHostPluginRelease(plugin.package);
      const artifact = release && chooseHostPluginArtifact(release.platforms, platform);
      if (!artifact) continue;
      const { version } = release;
      const attempt = [pass.attempt(plugin) + version, artifact.platform, artifact.sha256 ?? ''].join(':');
      if (attempts.has(attempt)) continue;
      attempts.add(attempt);
      // One plugin's failure must not keep the others from being tried.
      const answer = await installLatestHostPluginPackage(machineId, plugin, { serverUrl }).catch(() => null);
      if (answer?.success) changed.push(plugin.id);
    }
  }
  return changed;
}
