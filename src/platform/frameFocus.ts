/**
 * Keeps the keyboard where the user has put it: the scripts of a framed page can take the focus at any time, and would get
 * what is typed elsewhere. The focus stays in a frame only with the pointer over it, or after the Tab key.
 */
import { systemClock } from '@/utils/clock';

const TAB_MS = 300;
const MAX_THEFTS = 3;

type KeptFrame = { element: () => HTMLIFrameElement | null; stop: () => void; thefts: number };

const frames = new Set<KeptFrame>();
let focused: Element | null = null;
let pointed: EventTarget | null = null;
let tabAt = Number.NEGATIVE_INFINITY;

if (typeof document !== 'undefined') {
  document.addEventListener('pointerover', ({ target }) => (pointed = target), true);
  document.addEventListener('keydown', ({ key }) => key === 'Tab' && (tabAt = systemClock.now()), true);
  document.addEventListener('focusin', ({ target }) => (focused = target instanceof Element ? target : null));
  // During the event, the focus can't be moved.
  window.addEventListener('blur', () => setTimeout(judge));
}

function judge(): void {
  const frame = document.activeElement;
  const kept = [...frames].find(({ element }) => element() === frame);
  if (!kept || !(frame instanceof HTMLIFrameElement)) return;
  if (focused === frame || pointed === frame || systemClock.now() - tabAt < TAB_MS) return;
  frame.blur();
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  kept.thefts += 1;
  if (kept.thefts >= MAX_THEFTS) kept.stop();
}

/** Returns the function that ends this. `stop` removes a page that goes on taking the keyboard. */
export function keepFocusOutOf(element: KeptFrame['element'], stop: () => void): () => void {
  const kept = { element, stop, thefts: 0 };
  frames.add(kept);
  return () => frames.delete(kept);
}
