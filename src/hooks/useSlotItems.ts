/** What host plugins and the user have added to a place of the interface. */
import { useMemo } from 'react';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { hostPluginLists } from '@/sync/hostPlugins/hostPluginLists';
import {
  mergeSlotItems,
  type PluginSlotEntry,
  pluginEntriesForSlot,
  type SlotItem,
} from '@/sync/hostPlugins/slotItems';
import { useUserSlotEntries, useUserSlotsVisible } from './useUserSlots';

type PluginListSource = (machineId: string, workdir?: string) => Promise<{ plugins?: readonly HostPlugin[] }>;

const NO_ENTRIES: readonly PluginSlotEntry[] = [];

let listPlugins: PluginListSource = listOfMachine;

/** Replaces the source from which every slot gets the plugins of a machine; null restores the default. */
export function setPluginListSource(source: PluginListSource | null): void {
  listPlugins = source ?? listOfMachine;
}

/** In the order in which they are shown. */
export function useSlotItems(slot: string, machineId: string | null, workdir?: string): readonly SlotItem[] {
  const ofUser = useUserSlotEntries(slot);
  const ofPlugins = usePluginSlotEntries(machineId, slot, workdir);
  // Memoised by hand, because a new list renders all rows of a chat again.
  return useMemo(() => mergeSlotItems(ofUser, ofPlugins), [ofUser, ofPlugins]);
}

export function usePluginSlotEntries(
  machineId: string | null,
  slot: string,
  workdir?: string,
): readonly PluginSlotEntry[] {
  const shownMachineId = useUserSlotsVisible() ? machineId : null;
  const { data, error, reload } = useKeyedLoad(
    shownMachineId ? [shownMachineId, slot, workdir] : null,
    async ([id, place, folder]) => pluginEntriesForSlot((await listPlugins(id, folder)).plugins ?? [], place),
    // Another folder's entries stay until the new ones are there. Those of another machine would call the wrong one.
    { deadlineMs: null, keepDataWithin: shownMachineId },
  );
  useReaderChanges(hostPluginLists, shownMachineId, reload);
  // Without the machine's list, only the user's own entries are shown.
  return data?.length && !error ? data : NO_ENTRIES;
}

async function listOfMachine(machineId: string, workdir?: string) {
  return { plugins: await hostPluginLists.read(machineId, { part: workdir }) };
}
