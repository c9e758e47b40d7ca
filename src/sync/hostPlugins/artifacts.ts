/** Which release of a plugin's package is the newest, and which of its archives fits a computer. */
import { compareVersions } from '@/utils/versions';
import type { HostPlugin, HostPluginArtifact, HostPluginPackage, HostPluginRelease } from './hostPlugin';

const SYSTEMS: ReadonlyMap<string, string> = new Map([
  ['macos', 'darwin'],
  ['mac', 'darwin'],
  ['osx', 'darwin'],
]);
const PROCESSORS: ReadonlyMap<string, string> = new Map([
  ['x86-64', 'x64'],
  ['amd64', 'x64'],
  ['arm64', 'aarch64'],
]);
/** An archive for every computer. */
const ANY_PLATFORM = 'all';

export function latestHostPluginRelease({
  latestVersion,
  releases,
}: HostPluginPackage): HostPluginRelease | undefined {
  return releases.find(({ version }) => version === latestVersion) ?? releases[0];
}

export function hostPluginHasPackageUpdate(plugin: HostPlugin): boolean {
  const { installed, installedVersion } = plugin;
  const latest = plugin.package?.latestVersion;
  return !!installed && !!installedVersion && !!latest && compareVersions(latest, installedVersion) > 0;
}

/** Names such as "linux-x64", the best first. Without a platform: those of the device that the app runs on. */
export function hostPluginPlatformCandidates(platform?: string): string[] {
  if (!platform) return currentHostPluginPlatformCandidates();
  const name = platform.trim().toLowerCase().replaceAll('_', '-');
  const [system = '', ...rest] = name.split('-');
  const processor = rest.join('-');
  if (!system || !processor) return [name];
  return [`${SYSTEMS.get(system) ?? system}-${PROCESSORS.get(processor) ?? processor}`];
}

/** Empty on phones, whose user agent doesn't name their platform in this way. */
export function currentHostPluginPlatformCandidates(): string[] {
  const { platform = '', userAgent = '' }: { platform?: string; userAgent?: string } =
    typeof navigator === 'undefined' ? {} : navigator;
  const [device, agent] = [platform.toLowerCase(), userAgent.toLowerCase()];
  // The Mac must be checked before Windows, since "darwin" ends in "win".
  if (device.includes('mac') || agent.includes('mac os')) return ['darwin-aarch64', 'darwin-x64'];
  if (device.includes('win') || agent.includes('windows')) return ['windows-x64'];
  if (device.includes('linux') || agent.includes('linux')) return ['linux-x64'];
  return [];
}

export function chooseHostPluginArtifact(
  artifacts: readonly HostPluginArtifact[],
  platform?: string,
): HostPluginArtifact | undefined {
  const candidates = hostPluginPlatformCandidates(platform);
  for (const name of [...candidates, ANY_PLATFORM]) {
    const artifact = artifacts.find((other) => other.platform === name);
    if (artifact) return artifact;
  }
  return candidates.length === 0 ? artifacts[0] : undefined;
}
