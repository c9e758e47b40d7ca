/** What host plugins and the user have added to a place of the interface. */
import { useEffect, useMemo, useRef } from 'react';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import {
  mergeSlotItems,
  type PluginSlotEntry,
  pluginEntriesForSlot,
  type SlotItem,
} from '@/sync/hostPlugins/slotItems';
import { useReloadOnPluginChange } from './useHostPluginDeclarations';
import { useKeyedLoad } from './useKeyedLoad';
import { useUserSlotEntries, useUserSlotsVisible } from './useUserSlots';

type PluginListSource = (machineId: string, workdir?: string) => Promise<{ plugins?: readonly HostPlugin[] }>;

const NO_ENTRIES: readonly PluginSlotEntry[] = [];

let listPlugins: PluginListSource = listOfMachine;

/** Replaces where every slot gets the plugins of a machine from; null restores the default. */
export function setPluginListSource(source: PluginListSource | null): void {
  listPlugins = source ?? listOfMachine;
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
  // Keyed by the machine alone: another folder's entries stay until the new ones are there, while those of another
  // machine would call the wrong one.
  const { data, error, reload } = useKeyedLoad(
    shownMachineId,
    async (id) => pluginEntriesForSlot((await listPlugins(id, workdir)).plugins ?? [], slot),
    { deadlineMs: null },
  );
  useReloadOnPluginChange(shownMachineId, reload);

  const place = JSON.stringify([slot, workdir]);
  const loadedPlace = useRef(place);
  useEffect(() => {
    if (place === loadedPlace.current) return;
    loadedPlace.current = place;
    void reload();
  }, [place, reload]);
  // Without the machine's list, only the user's own entries are shown.
  return data?.length && !error ? data : NO_ENTRIES;
}

/** Loaded when first needed: the home's first screen imports these hooks. */
async function listOfMachine(machineId: string, workdir?: string) {
  const { machineListHostPluginsStrict } = await import('@/sync/hostPlugins/machinePlugins');
  return { plugins: await machineListHostPluginsStrict(machineId, workdir) };
}
