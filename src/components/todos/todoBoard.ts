/**
 * Moves the rows of the todo list in a browser, and lets the user drag them by mouse or touch. React renders
 * nothing meanwhile.
 */
import { prefersReducedMotion } from '@/platform/prefersReducedMotion';
import {
  DRAGGED_OPACITY,
  DRAGGED_SCALE,
  getOrder,
  getPosition,
  HOLD_MS,
  moveSlot,
  slotOf,
  slotsOf,
  type TodoSlots,
} from './todoSlots';

/** Distance that a pointer may move, in points, before the press becomes a drag or a scroll. */
const REST_SLOP = 6;
const MOVEMENT = { duration: 300, easing: 'cubic-bezier(0.2, 0.9, 0.3, 1.04)' };

type Press = {
  id: string;
  row: HTMLElement;
  pointerId: number;
  startX: number;
  /** Relative to the top of the list, which may scroll during a drag. */
  startY: number;
  /** The pointer's current position in the window. */
  clientY: number;
  /** The row's offset at the start of the drag; null before. */
  from: number | null;
  hold: ReturnType<typeof setTimeout>;
};

/** The rows are the children of `list`, in the order of the todos last passed to `arrange`. */
export function createTodoBoard(list: HTMLElement, onMoved: (id: string, slot: number) => void) {
  let todos: readonly { id: string }[] = [];
  let slots: TodoSlots = {};
  let press: Press | null = null;
  const offsets = new WeakMap<Element, number>();
  const motions = new WeakMap<Element, Animation>();

  const rows = () =>
    todos.flatMap(({ id }, index) => {
      const row = list.children[index];
      return row instanceof HTMLElement ? { id, row } : [];
    });

  const place = (row: HTMLElement, offset: number, glides: boolean) => {
    const before = offsets.get(row);
    if (before === offset) return;
    const from = glides && before !== undefined && getComputedStyle(row).translate;
    // Unlike a transform, this is not affected by the scale of a dragged row.
    const translate = `0 ${offset}px`;
    offsets.set(row, offset);
    row.style.translate = translate;
    motions.get(row)?.cancel();
    // A CSS transition would be cancelled when React moves the element among its siblings, as it does after a
    // drop.
    if (from && !prefersReducedMotion()) {
      const motion = row.animate?.({ translate: [from, translate] }, MOVEMENT);
      if (motion) motions.set(row, motion);
    }
  };

  const settle = () => {
    for (const { id, row } of rows()) {
      if (row !== press?.row || press.from === null) place(row, getPosition(slotOf(slots, id) ?? 0), true);
    }
  };

  const lift = () => {
    if (!press) return;
    clearTimeout(press.hold);
    press.from = getPosition(slotOf(slots, press.id) ?? 0);
    const { style } = press.row;
    style.zIndex = '1000';
    style.scale = String(DRAGGED_SCALE);
    style.opacity = String(DRAGGED_OPACITY);
  };

  const inList = (clientY: number) => clientY - list.getBoundingClientRect().top;

  const follow = () => {
    if (!press || press.from === null) return;
    const offset = press.from + inList(press.clientY) - press.startY;
    place(press.row, offset, false);
    const before = slots;
    slots = moveSlot(slots, press.id, getOrder(offset));
    if (slots !== before) settle();
  };

  const release = (isDropped: boolean) => {
    if (!press) return;
    const { id, row, from, hold } = press;
    clearTimeout(hold);
    press = null;
    if (from === null) return;
    Object.assign(row.style, { zIndex: '', scale: '', opacity: '' });
    if (!isDropped) slots = slotsOf(todos);
    settle();
    const slot = slotOf(slots, id);
    if (isDropped && slot !== undefined && todos[slot]?.id !== id) onMoved(id, slot);
  };

  const begin = ({ target, button, isPrimary, pointerId, clientX, clientY }: PointerEvent) => {
    if (button !== 0 || !isPrimary || press) return;
    const pressed = rows().find(({ row }) => target instanceof Node && row.contains(target));
    if (!pressed) return;
    const hold = setTimeout(lift, HOLD_MS);
    press = { ...pressed, pointerId, startX: clientX, startY: inList(clientY), clientY, from: null, hold };
  };

  const move = ({ pointerId, clientX, clientY }: PointerEvent) => {
    if (press?.pointerId !== pointerId) return;
    press.clientY = clientY;
    const [dx, dy] = [clientX - press.startX, inList(clientY) - press.startY];
    if (press.from === null && Math.hypot(dx, dy) > REST_SLOP) release(false);
    follow();
  };

  const end = ({ pointerId, type }: PointerEvent) => {
    if (press?.pointerId !== pointerId) return;
    if (press.from !== null) swallowClick();
    release(type === 'pointerup');
  };

  // Once the browser has begun to scroll, it sends no more pointer events.
  const keepFinger = (event: Event) => {
    if (press && press.from !== null) event.preventDefault();
  };
  const openNoMenu = (event: Event) => {
    if (press) event.preventDefault();
  };

  const stop = new AbortController();
  const { signal } = stop;
  list.addEventListener('pointerdown', begin, { signal });
  list.addEventListener('touchmove', keepFinger, { signal, passive: false });
  list.addEventListener('contextmenu', openNoMenu, { signal });
  window.addEventListener('pointermove', move, { signal });
  window.addEventListener('pointerup', end, { signal });
  window.addEventListener('pointercancel', end, { signal });
  window.addEventListener('scroll', follow, { signal, capture: true });

  return {
    arrange(next: readonly { id: string }[]): void {
      todos = next;
      slots = slotsOf(next);
      if (press && slotOf(slots, press.id) === undefined) release(false);
      settle();
    },
    stop(): void {
      stop.abort();
      clearTimeout(press?.hold);
    },
  };
}

/** Browsers send a click on the row at the end of a drag. */
function swallowClick(): void {
  const swallow = (event: Event) => event.stopPropagation();
  window.addEventListener('click', swallow, true);
  setTimeout(() => window.removeEventListener('click', swallow, true));
}
