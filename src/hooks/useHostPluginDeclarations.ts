import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import type { HostPluginMessageAction, HostPluginSlotPage } from '@/sync/hostPlugins/declared';
import { hostPluginLists } from '@/sync/hostPlugins/queryCache';

const NO_ACTIONS: readonly HostPluginMessageAction[] = [];

/** None while the machine has not answered, or can't. */
export function useHostPluginMessageActions(
  machineId: string | null,
  workdir?: string,
): readonly HostPluginMessageAction[] {
  const { data, reload } = useKeyedLoad(
    machineId ? [machineId, workdir] : null,
    async ([machine, folder]) => {
      const { plugins, pluginMessageActions } = await listPlugins(machine, folder);
      return pluginMessageActions(plugins);
    },
  );
  useReaderChanges(hostPluginLists, machineId, reload);
  // The rows of a chat are drawn again when the list changes.
  return data?.length ? data : NO_ACTIONS;
}

export function useHostPluginPageForSlot(
  machineId: string | null | undefined,
  slot: string,
  workdir?: string,
): HostPluginSlotPage | null {
  const key = machineId ? ([machineId, slot, workdir] as const) : null;
  const { data = null, reload } = useKeyedLoad(key, async ([machine, place, folder]) => {
    const { plugins, pluginPageForSlot } = await listPlugins(machine, folder);
    return pluginPageForSlot(plugins, place);
  });
  useReaderChanges(hostPluginLists, machineId, reload);
  return data;
}

/** Loaded when first needed: the home's first screen imports these hooks. */
async function listPlugins(machineId: string, workdir: string | undefined) {
  const [{ machineListHostPluginsStrict }, declared] = await Promise.all([
    import('@/sync/hostPlugins/machinePlugins'),
    import('@/sync/hostPlugins/declared'),
  ]);
  return { ...declared, plugins: await machineListHostPluginsStrict(machineId, workdir) };
}
