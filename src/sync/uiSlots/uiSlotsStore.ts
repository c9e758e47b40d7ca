/** The user's own entries in the interface, as the account's key-value store has them. */
import { create } from 'zustand';
import { kvList } from '../api/apiKv';
import { createPushedDuring } from '../api/pushedDuring';
import { captureAccount } from '../server/captureAccount';
import { UI_SLOT_KV_PREFIX } from './slotFormat';
import { applyKvChanges, keepAlike, type SlotChange, type UserSlots } from './slotState';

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

const pushedDuring = createPushedDuring<SlotChange>();
let isOwner = captureAccount();

export const useUiSlotsStore = create<UiSlotsStore>()((set) => ({
  state: new Map(),
  loaded: false,
  apply: (changes) => {
    pushedDuring.note(changes);
    set(({ state }) => ({ state: keepAlike(state, applyKvChanges(state, changes)) }));
  },
  replaceAll: (changes) =>
    set(({ state }) => ({ state: keepAlike(state, applyKvChanges(new Map(), changes)), loaded: true })),
  reset: () => set({ state: new Map(), loaded: false }),
}));

export async function fetchUiSlots(): Promise<void> {
  const { reset, replaceAll, apply } = useUiSlotsStore.getState();
  // Another account must neither see the definitions nor have them written to its own store.
  if (!isOwner()) reset();
  const isCurrent = captureAccount();
  isOwner = isCurrent;
  const { answer, pushed } = await pushedDuring.load(() =>
    kvList({ prefix: UI_SLOT_KV_PREFIX, limit: KEYS_MAX }),
  );
  if (!isCurrent()) return;
  replaceAll(answer.items);
  apply(pushed);
}

/** The changes that concern the definitions. */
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
