/** Installs host plugins on a machine, which downloads what fits it, and removes them. */
import { type MachineAnswer, refusal } from '../ops/envelope';
import { getServerUrl } from '../server/serverConfig';
import { latestHostPluginRelease } from './artifacts';
import { resolveHostPluginPackageUrl } from './catalogueServer';
import type { HostPlugin, HostPluginArtifact } from './hostPlugin';
import { changePlugins } from './machinePlugins';
import { fetchHostPluginPackageIndex } from './pluginCatalogue';

/** Shown while the machine installs, since it reports no progress. */
const INSTALLING_PERCENT = 5;
const INSTALLED_PERCENT = 100;

type HostPluginInstallRequest = {
  pluginId: string;
  version: string;
  /** For all platforms: the machine knows best which one it is. */
  artifacts: HostPluginArtifact[];
};

/** Fails when the package's index can't be read; any other failure is in the answer. */
export async function installLatestHostPluginPackage(
  machineId: string,
  { id: pluginId, package: published }: HostPlugin,
  {
    serverUrl = getServerUrl(),
    onProgress,
  }: { serverUrl?: string; onProgress?: (percent: number) => void } = {},
): Promise<MachineAnswer> {
  const refused = (error: string) => ({ ...refusal(error), pluginId });
  if (!published) return refused('Plugin has no package index');
  const release = latestHostPluginRelease(await fetchHostPluginPackageIndex(published, serverUrl));
  if (!release?.platforms.length) return refused('Plugin package artifact not found');

  const artifacts = release.platforms.flatMap((artifact) => {
    const address = artifact.archiveUrl || artifact.downloadEndpoint;
    const archiveUrl = resolveHostPluginPackageUrl(address, serverUrl);
    return archiveUrl ? [{ ...artifact, archiveUrl }] : [];
  });
  if (artifacts.length === 0) return refused('Plugin package URL is unavailable');

  onProgress?.(INSTALLING_PERCENT);
  const request = { pluginId, version: release.version, artifacts };
  const answer = await machineInstallHostPluginPackage(machineId, request);
  if (answer.success) onProgress?.(INSTALLED_PERCENT);
  return answer;
}

export const machineInstallHostPluginPackage = (machineId: string, request: HostPluginInstallRequest) =>
  changePlugins(machineId, 'install-host-plugin-from-artifacts', request);

export const machineUninstallHostPluginPackage = (machineId: string, pluginId: string) =>
  changePlugins(machineId, 'uninstall-host-plugin-package', { pluginId });
