/** The user's own entries in the interface, for the screens that show them. */
import { useWobbaCapability } from '@/sync/personas/useHomeMode';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { entriesForSlot, type UserSlotEntry } from '@/sync/uiSlots/slotState';
import { useUiSlotsStore } from '@/sync/uiSlots/uiSlotsStore';

const NO_ENTRIES: readonly UserSlotEntry[] = [];

/**
 * Whether entries of plugins and of the user are shown: not before the personas' machine has reported its capabilities.
 */
export function useUserSlotsVisible(): boolean {
  return useWobbaCapability(useWobbaMachineId()) !== 'unknown';
}

export function useUserSlotEntries(slot: string): readonly UserSlotEntry[] {
  const visible = useUserSlotsVisible();
  const entries = useUiSlotsStore(({ state }) => entriesForSlot(state, slot));
  return visible ? entries : NO_ENTRIES;
}
