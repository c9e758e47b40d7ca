/** What the plugins of a conversation's machine add to the app's screens. */
import { useKeyedLoad } from './useKeyedLoad';

export type HostPluginMessageAction = {
  pluginId: string;
  id: string;
  /** The plugin's method that carries the action out. */
  rpc: string;
  title: string;
  icon?: string;
  successIcon?: string;
};

const NO_ACTIONS: readonly HostPluginMessageAction[] = [];

/** None while the machine has not answered, or can't. */
export function useHostPluginMessageActions(
  machineId: string | null,
  workdir?: string,
): readonly HostPluginMessageAction[] {
  const { data } = useKeyedLoad(machineId ? [machineId, workdir] : null, ([machine, folder]) =>
    readMessageActions(machine, folder),
  );
  // The rows of a chat are drawn again when the list changes.
  return data?.length ? data : NO_ACTIONS;
}

async function readMessageActions(machineId: string, workdir: string | undefined) {
  const { machineListHostPluginsWithCatalog } = await import('@/sync/hostPlugins/machinePlugins');
  const plugins = await machineListHostPluginsWithCatalog(machineId, workdir);
  return plugins
    .filter(({ enabled }) => enabled)
    .flatMap(({ id: pluginId, messageActions }) => messageActions.map((action) => ({ ...action, pluginId })));
}

/** A page that a plugin draws, bound to a place in the app. */
export type HostPluginSlotPage = {
  pluginId: string;
  page: {
    id: string;
    title: string;
    /** The plugin's methods that the page may call. */
    rpc: readonly string[];
    /** How phones and the desktop show it. */
    mobile?: { container: string };
    desktop?: { container: string };
  };
};

/** STAND-IN: the app can't show the pages of plugins yet, so none is offered. */
export function useHostPluginPageForSlot(
  _machineId: string | null | undefined,
  _slot: string,
  _workdir?: string,
): HostPluginSlotPage | null {
  return null;
}
