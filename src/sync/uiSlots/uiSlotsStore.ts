/** The user's own entries in the interface, as the account's key-value store holds them. */
import { create } from 'zustand';
import { kvList } from '../api/apiKv';
import { UI_SLOT_KV_PREFIX } from './slotFormat';
import { applyKvChanges, type SlotChange, type UserSlots } from './slotState';

const KEYS_MAX = 500;

type UiSlotsStore = {
  /** By slug. */
  state: UserSlots;
  /** The definitions have been loaded once. */
  loaded: boolean;
  apply(changes: readonly SlotChange[]): void;
  replaceAll(changes: readonly SlotChange[]): void;
  reset(): void;
};

export const useUiSlotsStore = create<UiSlotsStore>()((set) => ({
  state: new Map(),
  loaded: false,
  apply: (changes) => set(({ state }) => ({ state: applyKvChanges(state, changes) })),
  replaceAll: (changes) => set({ state: applyKvChanges(new Map(), changes), loaded: true }),
  reset: () => set({ state: new Map(), loaded: false }),
}));

export async function fetchUiSlots(): Promise<void> {
  const { items } = await kvList({ prefix: UI_SLOT_KV_PREFIX, limit: KEYS_MAX });
  useUiSlotsStore.getState().replaceAll(items);
}

/** Those of the changes that concern the definitions. */
export function uiSlotChanges(
  changes: readonly { key: string; value?: string | null; version: number }[],
): SlotChange[] {
  return changes
    .filter(({ key }) => key.startsWith(UI_SLOT_KV_PREFIX))
    .map(({ key, value = null, version }) => ({ key, value, version }));
}

/** For what the server pushes; changes of other keys are left out. */
export function applyUiSlotChanges(changes: Parameters<typeof uiSlotChanges>[0]): void {
  useUiSlotsStore.getState().apply(uiSlotChanges(changes));
}
