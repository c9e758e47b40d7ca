/** Installs the newest release of a host plugin on a machine, which downloads what fits it. */
import { z } from 'zod';
import { publicFetch } from '@/net/publicFetch';
import { listOf, optionalText } from '@/utils/lenient';
import { askMachine, foldFailure, type MachineAnswer, refusal } from '../ops/envelope';
import { getServerUrl } from '../server/serverConfig';
import { type HostPlugin, ReleaseSchema } from './hostPlugin';

const IndexSchema = z.object({ latestVersion: optionalText, releases: listOf(ReleaseSchema) });

/** Shown while the machine installs, which does not tell how far it is. */
const INSTALLING_PERCENT = 5;

/** Addresses may be relative to the server that publishes the plugins. */
export async function installLatestHostPluginPackage(
  machineId: string,
  { id: pluginId, package: published }: HostPlugin,
  {
    serverUrl = getServerUrl(),
    onProgress,
  }: { serverUrl?: string; onProgress?: (percent: number) => void } = {},
): Promise<MachineAnswer> {
  if (!published) return refusal('Plugin has no package index');
  const { latestVersion, releases, base } = published.indexUrl
    ? await readIndex(absoluteUrl(published.indexUrl, serverUrl))
    : { ...published, base: serverUrl };
  const wanted = latestVersion || published.latestVersion;
  const release = releases.find(({ version }) => version === wanted) ?? releases[0];
  if (!release || release.platforms.length === 0) return refusal('Plugin package artifact not found');

  const artifacts = release.platforms.flatMap((artifact) => {
    const archive = artifact.archiveUrl || artifact.downloadEndpoint;
    return archive ? [{ ...artifact, archiveUrl: absoluteUrl(archive, base) }] : [];
  });
  if (artifacts.length === 0) return refusal('Plugin package URL is unavailable');

  onProgress?.(INSTALLING_PERCENT);
  const request = { pluginId, version: release.version, artifacts };
  return foldFailure(() => askMachine(machineId, 'install-host-plugin-from-artifacts', request), refusal);
}

async function readIndex(url: string) {
  const response = await publicFetch(url, { cache: 'no-store' });
  if (!response.ok) throw new Error(`Failed to refresh plugin index: HTTP ${response.status}`);
  return { ...IndexSchema.parse(await response.json()), base: new URL(url).origin };
}

function absoluteUrl(address: string, base: string): string {
  return new URL(address, `${base.replace(/\/+$/, '')}/`).href;
}
