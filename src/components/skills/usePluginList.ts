/** The plugins that the abilities page lists, and the actions of their rows. */
import { useEffect, useState } from 'react';
import { usePluginWork } from '@/components/plugins/pluginWork';
import { runAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useMachineReader } from '@/loading/useMachineReader';
import { autoInstallAndUpgradeManagedHostPlugins } from '@/sync/hostPlugins/autoInstall';
import { BUILTIN_HOST_PLUGINS } from '@/sync/hostPlugins/builtinHostPlugins';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { hostPluginLists } from '@/sync/hostPlugins/hostPluginLists';
import { installLatestHostPluginPackage } from '@/sync/hostPlugins/installHostPlugin';
import {
  machineListHostPluginsWithCatalog,
  machineSetHostPluginEnabled,
} from '@/sync/hostPlugins/machinePlugins';
import { unwrapOrThrow } from '@/sync/ops/envelope';
import { getServerUrl } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { usePressedSwitches } from './usePressedSwitches';

/** After this time, the page shows what it has instead of waiting for the machine. */
export const ABILITIES_LIST_TIMEOUT_MS = 8_000;

export const SWITCH_FAILED = 'Plugin Update Failed';
const UPGRADE_FAILED = 'Unknown plugin upgrade error';

export type PluginList = {
  plugins: readonly HostPlugin[];
  loading: boolean;
  /** Why the latest load failed, or why the machine's own plugins are missing. */
  error: Error | null;
  reload: () => Promise<void>;
  toggle: (plugin: HostPlugin, enabled: boolean) => void;
  upgrade: (plugin: HostPlugin) => void;
  /** Whether the plugin or a newer version of it is being installed. */
  isInstalling: (plugin: HostPlugin) => boolean;
};

/**
 * Returns the catalogue if there is no machine. `platform` is that of the machine, and decides what can be installed.
 */
export function usePluginList(machineId: string | undefined, platform: string | undefined): PluginList {
  const listed = useMachineReader(hostPluginLists, machineId, { deadlineMs: ABILITIES_LIST_TIMEOUT_MS });
  const isUnknown = !listed.data && (!machineId || listed.error !== null);
  const catalogue = useKeyedLoad(isUnknown ? 'catalogue' : null, loadCatalogue);
  const plugins = listed.data ?? catalogue.data ?? BUILTIN_HOST_PLUGINS;

  /** A failed installation isn't repeated while the page is open. */
  const [attempts] = useState(() => new Set<string>());
  useEffect(() => {
    if (machineId && listed.loadedOnce) void installManagedPlugins(machineId, platform, attempts);
  }, [machineId, platform, listed.loadedOnce, attempts]);

  const switches = usePressedSwitches(machineId);
  const withSwitch = (plugin: HostPlugin): HostPlugin => {
    const enabled = switches.pressedTo(plugin.id);
    return enabled === undefined ? plugin : switchedTo(plugin, enabled);
  };
  const toggle = async (plugin: HostPlugin, enabled: boolean) => {
    if (plugin.essential) return;
    const release = switches.press(plugin.id, enabled);
    if (!machineId) return;
    const change = () => machineSetHostPluginEnabled(machineId, plugin.id, enabled);
    const isDone = await switches.inTurn(plugin.id, () => runAction(change, { failureTitle: SWITCH_FAILED }));
    if (isDone) {
      listed.update((list) =>
        list.map((other) => (other.id === plugin.id ? switchedTo(other, enabled) : other)),
      );
    }
    release();
  };

  const work = usePluginWork(machineId);
  const upgrade = (plugin: HostPlugin) => {
    if (!machineId || !plugin.package) return;
    const install = async () =>
      unwrapOrThrow(await installLatestHostPluginPackage(machineId, plugin), UPGRADE_FAILED);
    void work.run(plugin.id, 'install', install, {
      failureTitle: t('skills.pluginInstallFailedTitle'),
      onDone: () => listed.reload(),
    });
  };

  return {
    plugins: plugins.map(withSwitch),
    loading: listed.loading || catalogue.loading,
    error: listed.error ?? catalogue.error,
    reload: machineId ? listed.reload : catalogue.reload,
    toggle: (plugin, enabled) => void toggle(plugin, enabled),
    upgrade,
    isInstalling: ({ id }) => work.percentOf(id, 'install') !== null,
  };
}

function switchedTo(plugin: HostPlugin, enabled: boolean): HostPlugin {
  return { ...plugin, enabled, status: enabled ? 'enabled' : 'disabled' };
}

/** Shown in place of a machine's plugins while it doesn't list them. */
async function loadCatalogue(): Promise<readonly HostPlugin[]> {
  const options = { refreshPackageIndexes: false };
  return (await machineListHostPluginsWithCatalog(null, undefined, options)).plugins;
}

async function installManagedPlugins(
  machineId: string,
  platform: string | undefined,
  attempts: Set<string>,
): Promise<void> {
  // Without the machine's own list, all managed plugins would be installed anew.
  const plugins = hostPluginLists.cached(machineId);
  if (!plugins) return;
  await autoInstallAndUpgradeManagedHostPlugins(machineId, plugins, getServerUrl(), attempts, platform);
}
