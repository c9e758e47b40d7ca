/** The user's own entries in the interface, for the screens that show them. */
import { useMemo } from 'react';
import { useWobbaCapability } from '@/sync/personas/useHomeMode';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { entriesForSlot, type UserSlotEntry } from '@/sync/uiSlots/slotState';
import { useUiSlotsStore } from '@/sync/uiSlots/uiSlotsStore';

const NO_ENTRIES: readonly UserSlotEntry[] = [];

/** Until the machine of the personas has told what it can do, nothing that plugins or the user have added is shown. */
export function useUserSlotsVisible(): boolean {
  return useWobbaCapability(useWobbaMachineId()) !== 'unknown';
}

export function useUserSlotEntries(slot: string): readonly UserSlotEntry[] {
  const visible = useUserSlotsVisible();
  const slots = useUiSlotsStore(({ state }) => state);
  // The rows of a chat are drawn again when the list changes.
  return useMemo(() => {
    const entries = visible ? entriesForSlot(slots, slot) : NO_ENTRIES;
    return entries.length > 0 ? entries : NO_ENTRIES;
  }, [visible, slots, slot]);
}
