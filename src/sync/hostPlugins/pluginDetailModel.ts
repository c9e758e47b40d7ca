/** What the details of a plugin offer in the state that it is in. */
import type { TextKey } from '@/text';
import { compareVersions } from '@/utils/versions';
import { chooseHostPluginArtifact, latestHostPluginRelease } from './artifacts';
import { type HostPlugin, hostPluginIsUnsupported, type PluginPage } from './hostPlugin';

const DETAIL_SLOT = 'plugin-detail';
const WEB_ADDRESS = /^https?:\/\//i;

export type PluginUpdate = {
  version: string;
  /** Null where no archive fits the machine. Missing while the releases aren't known: most lists leave them out. */
  platform?: string | null;
};

/** The one control at the head of the details. */
type PluginHeaderControl =
  | { kind: 'unsupported' }
  | { kind: 'install'; update: PluginUpdate | null }
  | { kind: 'set-up' }
  | { kind: 'switch' };

export type PluginDetailModel = {
  control: PluginHeaderControl;
  /** It is on the machine, so that it can have an account, keys and a page. */
  isPresent: boolean;
  needsInstall: boolean;
  /** Before it can be used, something must be installed or turned on. */
  needsSetup: boolean;
  version: string | undefined;
  /** What the plugin itself shows here. */
  page: PluginPage | undefined;
  /** The vendor whose subscription the plugin measures. A plugin with a page of its own shows the quota there. */
  quotaVendor: string | undefined;
};

/** @param installedVersion the latest known version, which the plugin's record may not have yet */
export function pluginDetailModel(
  plugin: HostPlugin,
  installedVersion: string | undefined,
  { allPlugins, targetPlatform }: { allPlugins: readonly HostPlugin[]; targetPlatform: string | undefined },
): PluginDetailModel {
  const needsInstall = !!plugin.package && !installedVersion;
  const misses = (plugin.dependencies ?? []).some((id) =>
    needsInstallation(allPlugins.find((other) => other.id === id)),
  );
  const needsSetup = misses || !plugin.enabled;
  const update = installedVersion ? availableUpdate(plugin, installedVersion, targetPlatform) : null;
  const page = plugin.pages.find(({ slot }) => slot === DETAIL_SLOT);
  return {
    control: hostPluginIsUnsupported(plugin)
      ? { kind: 'unsupported' }
      : needsInstall || update
        ? { kind: 'install', update }
        : { kind: needsSetup ? 'set-up' : 'switch' },
    isPresent: !!installedVersion || plugin.origin === 'builtin',
    needsInstall,
    needsSetup: needsInstall || needsSetup,
    version: installedVersion || plugin.version || plugin.package?.latestVersion,
    page,
    quotaVendor: page ? undefined : plugin.quota?.vendor,
  };
}

/** A plugin that is not in the list can't be installed from here, and so is never missing. */
export function needsInstallation(plugin: HostPlugin | undefined): plugin is HostPlugin {
  return !!plugin?.package && !plugin.installed;
}

function availableUpdate(
  { package: published }: HostPlugin,
  installedVersion: string,
  targetPlatform: string | undefined,
): PluginUpdate | null {
  const latest = published?.latestVersion;
  if (!latest || compareVersions(latest, installedVersion) <= 0) return null;
  const release = latestHostPluginRelease(published);
  if (!release) return { version: latest };
  const artifact = chooseHostPluginArtifact(release.platforms, targetPlatform);
  return { version: release.version, platform: artifact?.platform ?? null };
}

export type PluginInfoRow = { label: TextKey; value: string; isLink: boolean };

export function pluginInfoRows(plugin: HostPlugin, version: string | undefined): PluginInfoRow[] {
  const { developer, category, website, privacyUrl, termsUrl } = plugin;
  const plain = (label: TextKey, value = '') => ({ label, value, isLink: false });
  // The desktop opens files and programs too, and the record may come from another machine.
  const link = (label: TextKey, value = '') => ({ label, value, isLink: WEB_ADDRESS.test(value) });
  return [
    plain('skills.pluginInfoDeveloper', developer),
    plain('skills.pluginInfoCategory', category),
    link('skills.pluginInfoWebsite', website),
    plain('skills.pluginInfoVersion', version),
    link('skills.pluginInfoPrivacy', privacyUrl),
    link('skills.pluginInfoTerms', termsUrl),
  ].filter(({ value }) => value !== '');
}
