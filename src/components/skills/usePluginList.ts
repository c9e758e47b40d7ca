/** The plugins that the abilities page lists, and what their rows do. */
import { useEffect, useState } from 'react';
import { usePluginWork } from '@/components/plugins/pluginWork';
import { runAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { withTimeout } from '@/net/withTimeout';
import { autoInstallAndUpgradeManagedHostPlugins } from '@/sync/hostPlugins/autoInstall';
import { BUILTIN_HOST_PLUGINS } from '@/sync/hostPlugins/builtinHostPlugins';
import type { HostPlugin, HostPluginListResult } from '@/sync/hostPlugins/hostPlugin';
import { installLatestHostPluginPackage } from '@/sync/hostPlugins/installHostPlugin';
import {
  machineListHostPluginsWithCatalog,
  machineSetHostPluginEnabled,
} from '@/sync/hostPlugins/machinePlugins';
import { hostPluginLists, invalidateHostPluginQueryCache } from '@/sync/hostPlugins/queryCache';
import { unwrapOrThrow } from '@/sync/ops/envelope';
import { getServerUrl } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { RecentMap } from '@/utils/RecentMap';
import { refusalError } from '@/utils/rpcError';
import { usePressedSwitches } from './usePressedSwitches';

/** A machine that is slower than this leaves the page with what it has. */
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
  /** For the first time, or a newer version. */
  isInstalling: (plugin: HostPlugin) => boolean;
};

type LoadedPlugins = Pick<HostPluginListResult, 'plugins' | 'machineError'>;

const NOT_LOADED: LoadedPlugins = { plugins: BUILTIN_HOST_PLUGINS };

const MACHINES_REMEMBERED = 8;

/**
 * What machines told last, by their ids. The catalogue alone must not take its place, and the details of a plugin, which
 * are a page of their own, open with it.
 */
const told = new RecentMap<string, LoadedPlugins>(MACHINES_REMEMBERED);

/** Without a machine it is the catalogue. `platform` is the machine's, and decides what can be installed there. */
export function usePluginList(machineId: string | undefined, platform: string | undefined): PluginList {
  const { data, loading, loadedOnce, error, reload, update } = useKeyedLoad(
    [machineId],
    async () => {
      const loaded = await loadPlugins(machineId);
      if (!machineId) return loaded;
      if (!loaded.machineError) told.set(machineId, loaded);
      else if (told.peek(machineId)) throw new Error(loaded.machineError);
      return loaded;
    },
    { initialData: (machineId && told.peek(machineId)) || NOT_LOADED, deadlineMs: null },
  );
  const { plugins, machineError } = data ?? NOT_LOADED;
  const hasOwnPlugins = loadedOnce && !machineError;

  // Plugins change on this page, in the details over it and by a skill's switch.
  useReaderChanges(hostPluginLists, machineId, reload);

  /** What was tried once is not tried again while the page is open. */
  const [attempts] = useState(() => new Set<string>());
  useEffect(() => {
    if (machineId && hasOwnPlugins) void installManagedPlugins(machineId, platform, attempts);
  }, [machineId, platform, hasOwnPlugins, attempts]);

  const switches = usePressedSwitches(machineId);
  const withSwitch = (plugin: HostPlugin): HostPlugin => {
    const enabled = switches.pressedTo(plugin.id);
    return enabled === undefined ? plugin : switchedTo(plugin, enabled);
  };
  const toggle = async (plugin: HostPlugin, enabled: boolean) => {
    if (plugin.essential) return;
    const release = switches.press(plugin.id, enabled);
    if (!machineId) return;
    const isDone = await runAction(() => machineSetHostPluginEnabled(machineId, plugin.id, enabled), {
      failureTitle: SWITCH_FAILED,
    });
    if (isDone) {
      update((list) => ({
        ...list,
        plugins: list.plugins.map((other) => (other.id === plugin.id ? switchedTo(other, enabled) : other)),
      }));
    } else {
      invalidateHostPluginQueryCache(machineId);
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
      onDone: () => reload(),
    });
  };

  return {
    plugins: plugins.map(withSwitch),
    loading,
    error: error ?? (machineError ? new Error(machineError) : null),
    reload,
    toggle: (plugin, enabled) => void toggle(plugin, enabled),
    upgrade,
    isInstalling: ({ id }) => work.percentOf(id, 'install') !== null,
  };
}

function switchedTo(plugin: HostPlugin, enabled: boolean): HostPlugin {
  return { ...plugin, enabled, status: enabled ? 'enabled' : 'disabled' };
}

async function loadPlugins(machineId: string | undefined): Promise<LoadedPlugins> {
  const asked = machineListHostPluginsWithCatalog(machineId ?? null, undefined, {
    refreshPackageIndexes: false,
  });
  const { plugins, error, machineError } = await (machineId
    ? withTimeout(asked, ABILITIES_LIST_TIMEOUT_MS, 'list-host-plugins')
    : asked);
  if (error) throw refusalError(error);
  return { plugins: plugins.length > 0 ? plugins : BUILTIN_HOST_PLUGINS, machineError };
}

async function installManagedPlugins(
  machineId: string,
  platform: string | undefined,
  attempts: Set<string>,
): Promise<void> {
  const list = await loadPlugins(machineId).catch(() => null);
  // Without the machine's own list, all that are managed would be installed anew.
  if (!list || list.machineError) return;
  await autoInstallAndUpgradeManagedHostPlugins(machineId, list.plugins, getServerUrl(), attempts, platform);
}
