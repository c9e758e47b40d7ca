/** The positions of the rows in the todo list. Each row has a slot. On phones this runs on the animation thread. */

export const TODO_HEIGHT = 56;
export const ITEM_SPACING = 12;
const SLOT_PITCH = TODO_HEIGHT + ITEM_SPACING;

/** Duration of the press before a row can be dragged. A touch that moves earlier scrolls the page. */
export const HOLD_MS = 500;
export const DRAGGED_SCALE = 1.1;
export const DRAGGED_OPACITY = 0.5;

/** The slot of each todo, by its id. */
export type TodoSlots = Readonly<Record<string, number>>;

export function slotsOf(todos: readonly { id: string }[]): TodoSlots {
  return Object.fromEntries(todos.map(({ id }, index) => [id, index]));
}

export function slotOf(slots: TodoSlots, id: string): number | undefined {
  'worklet';
  return Object.hasOwn(slots, id) ? slots[id] : undefined;
}

export function getPosition(slot: number): number {
  'worklet';
  return slot * SLOT_PITCH;
}

export function getOrder(offset: number): number {
  'worklet';
  return Math.floor(offset / SLOT_PITCH + 0.5);
}

export function listHeight(count: number): number {
  return count === 0 ? 0 : getPosition(count) - ITEM_SPACING;
}

/**
 * Moves a todo to another slot, and the rows in between by one. Returns the same object if nothing changes,
 * for example because the target is outside the list.
 */
export function moveSlot(slots: TodoSlots, id: string, target: number): TodoSlots {
  'worklet';
  const from = slotOf(slots, id);
  const entries = Object.entries(slots);
  if (from === undefined || target === from || target < 0 || target >= entries.length) return slots;
  return Object.fromEntries(
    entries.map(([other, slot]) => {
      if (other === id) return [other, target];
      if (slot > from && slot <= target) return [other, slot - 1];
      if (slot < from && slot >= target) return [other, slot + 1];
      return [other, slot];
    }),
  );
}
