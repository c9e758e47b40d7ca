/** What host plugins and the user have added to a place of the interface. */
import { useEffect, useMemo, useRef, useState } from 'react';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { onHostPluginsChanged } from '@/sync/hostPlugins/queryCache';
import {
  mergeSlotItems,
  type PluginSlotEntry,
  pluginEntriesForSlot,
  type SlotItem,
} from '@/sync/hostPlugins/slotItems';
import { useMachineReturn } from './useMachineReturn';
import { useUserSlotEntries, useUserSlotsVisible } from './useUserSlots';

type PluginListSource = (machineId: string, workdir?: string) => Promise<{ plugins?: readonly HostPlugin[] }>;

const NO_ENTRIES: readonly PluginSlotEntry[] = [];

let listPlugins: PluginListSource = listWithCatalogue;

/** Replaces where every slot gets the plugins of a machine from; null restores the default. */
export function setPluginListSource(source: PluginListSource | null): void {
  listPlugins = source ?? listWithCatalogue;
}

/** In the order in which they are shown. */
export function useSlotItems(slot: string, machineId: string | null, workdir?: string): readonly SlotItem[] {
  const ofUser = useUserSlotEntries(slot);
  const ofPlugins = usePluginSlotEntries(machineId, slot, workdir);
  // The rows of a chat are drawn again when the list changes.
  return useMemo(() => mergeSlotItems(ofUser, ofPlugins), [ofUser, ofPlugins]);
}

export function usePluginSlotEntries(
  machineId: string | null,
  slot: string,
  workdir?: string,
): readonly PluginSlotEntry[] {
  const shownMachineId = useUserSlotsVisible() ? machineId : null;
  const [loaded, setLoaded] = useState<{ machineId: string; entries: readonly PluginSlotEntry[] }>();
  const reload = useRef(() => {});

  useEffect(() => {
    if (!shownMachineId) return;
    let latest = 0;
    const load = async () => {
      latest += 1;
      const request = latest;
      const entries = await loadEntries(shownMachineId, slot, workdir);
      if (request === latest) setLoaded({ machineId: shownMachineId, entries });
    };
    void load();
    reload.current = load;
    const unsubscribe = onHostPluginsChanged(shownMachineId, load);
    return () => {
      latest = 0;
      unsubscribe();
    };
  }, [shownMachineId, slot, workdir]);

  // Another folder's entries stay until the new ones are there. Those of another machine would call the wrong one.
  const entries = loaded && loaded.machineId === shownMachineId ? loaded.entries : NO_ENTRIES;
  useMachineReturn(shownMachineId ?? undefined, () => {
    if (entries.length === 0) reload.current();
  });
  return entries;
}

/** Without the machine's list, only the user's own entries are shown. */
async function loadEntries(machineId: string, slot: string, workdir: string | undefined) {
  try {
    const { plugins = [] } = await listPlugins(machineId, workdir);
    const entries = pluginEntriesForSlot(plugins, slot);
    return entries.length > 0 ? entries : NO_ENTRIES;
  } catch {
    return NO_ENTRIES;
  }
}

/** Loaded when first needed: the home's first screen imports these hooks. */
async function listWithCatalogue(machineId: string, workdir?: string) {
  const { machineListHostPluginsWithCatalog } = await import('@/sync/hostPlugins/machinePlugins');
  return machineListHostPluginsWithCatalog(machineId, workdir, { refreshPackageIndexes: false });
}
