/** The user's own entries in the interface, for the screens that show them. */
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
  const entries = useUiSlotsStore(({ state }) => entriesForSlot(state, slot));
  return visible ? entries : NO_ENTRIES;
}
