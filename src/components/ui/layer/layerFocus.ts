/** Keeps the keyboard focus inside the topmost layer of a browser's window, and returns it when the layer closes. */
import { trapFocusIndex } from '../sheet/sheetRules';
import { closeOnHistoryMove } from './historyMoves';
import { layerHost } from './layerHost';
import { controlsIn, type Place, passFocusOn, placeOf } from './neighbourFocus';
import './secretTyping';

type OpenLayer = {
  element: HTMLElement;
  /** The element that had the focus before. */
  opener: Place | null;
  requestClose: () => void;
};

/** A canvas shows another browser's page, which takes letters as soon as it is connected. */
const TEXT_FIELDS =
  'textarea, select, canvas, [contenteditable=true], input:not([type=checkbox], [type=radio], [type=range])';

const layers: OpenLayer[] = [];
/** The element that last lost the focus. */
let focusedBefore: EventTarget | null = null;
let isListening = false;

if (typeof document !== 'undefined') document.addEventListener('focusin', followFocus);

/**
 * `initialFocus` is the index of a control inside; without it, the layer itself gets the focus. Returns the
 * function that releases the focus.
 */
export function holdFocus(
  element: HTMLElement,
  {
    initialFocus,
    requestClose,
    followsHistory = true,
  }: {
    initialFocus?: number;
    requestClose: () => void;
    /** Whether the browser's Back closes it. For screens of the router, the router does that. */
    followsHistory?: boolean;
  },
): () => void {
  listenForKeys();
  // An input with `autoFocus` has the focus by now.
  const hasFocus = element.contains(document.activeElement);
  const layer: OpenLayer = {
    element,
    opener: placeOf(hasFocus ? focusedBefore : document.activeElement),
    requestClose,
  };
  layers.push(layer);
  const stopWatchingHistory = followsHistory ? closeOnHistoryMove(requestClose) : () => {};
  if (!hasFocus) {
    const control = controlsIn(element)[initialFocus ?? -1];
    focus(control ?? element);
    // With its text selected, typing replaces it.
    if (control instanceof HTMLInputElement) control.select();
  }

  return () => {
    stopWatchingHistory();
    layers.splice(layers.indexOf(layer), 1);
    for (const other of layers) {
      if (other.opener && element.contains(other.opener.control)) other.opener = layer.opener;
    }
    const { activeElement } = document;
    if (activeElement !== document.body && !element.contains(activeElement)) return;
    const { opener } = layer;
    if (opener?.control instanceof HTMLElement && opener.control.isConnected) giveBack(opener.control);
    else if (layers.length > 0) focus(layers.at(-1)?.element);
    else if (opener) passFocusOn(opener);
  };
}

/**
 * Closing a layer removes its elements, and React dispatches no events meanwhile. The control therefore gets
 * its focus event right afterwards: a field may show suggestions on it.
 */
function giveBack(opener: HTMLElement): void {
  focus(opener);
  queueMicrotask(() => {
    const hasFocus = document.activeElement === opener;
    if (hasFocus) opener.dispatchEvent(new FocusEvent('focusin', { bubbles: true }));
  });
}

/** The layer that has the keyboard focus; undefined while none is open. */
export function topLayer(): HTMLElement | undefined {
  return layers.at(-1)?.element;
}

/**
 * Screens and dialogs beneath may request the focus at any time, and it is then moved back. Dialogs that other libraries
 * draw keep theirs.
 */
function followFocus({ target, relatedTarget }: FocusEvent): void {
  focusedBefore = relatedTarget;
  const top = layers.at(-1);
  if (!top || !(target instanceof Element) || top.element.contains(target)) return;
  const isCovered = layers.some(({ element }) => element.contains(target));
  const isOverlay = layerHost().contains(target) || target.closest('[aria-modal="true"]');
  if (isOverlay && !isCovered) return;
  const wasInside = relatedTarget instanceof HTMLElement && top.element.contains(relatedTarget);
  focus(wasInside ? relatedTarget : top.element);
}

/** These listeners run after React's own ones on the host, so that a control inside can handle a key itself. */
function listenForKeys(): void {
  if (isListening) return;
  isListening = true;
  layerHost().addEventListener('keydown', onKey);
  // While nothing has the focus, the page gets the keys.
  document.addEventListener('keydown', onKey);
}

function onKey(event: KeyboardEvent): void {
  const top = layers.at(-1);
  // While a character is being composed, Escape only ends the composing.
  if (!top || event.defaultPrevented || event.isComposing) return;
  if (event.key === 'Escape') {
    event.preventDefault();
    top.requestClose();
  } else if (event.key === 'Tab') {
    wrapFocus(top.element, event);
  } else if (event.target === top.element && top.element.matches('[role=dialog]') && isStrayLetter(event)) {
    // After a press beside a field, the user goes on in that one. Whoever types as soon as a dialog opens means its first.
    const used = focusedBefore instanceof HTMLElement && top.element.contains(focusedBefore);
    const field = controlsIn(top.element).find((control) =>
      used ? control === focusedBefore : control.matches(TEXT_FIELDS),
    );
    focus(field);
  }
}

/** Whether a letter was typed, or text is being pasted, where nothing takes it, such as on a button. */
export function isStrayLetter({ key, ctrlKey, altKey, metaKey, defaultPrevented }: KeyboardEvent): boolean {
  // AltGr, which types characters such as "@", is reported as Control and Alt.
  const isShortcut = metaKey || (ctrlKey && !altKey);
  const isText = isShortcut ? key.toLowerCase() === 'v' : /^\S$/.test(key);
  return isText && !defaultPrevented && !document.activeElement?.matches(TEXT_FIELDS);
}

/** Moves the focus from the last control to the first and back. The browser handles all other steps. */
function wrapFocus(element: HTMLElement, event: KeyboardEvent): void {
  letTabReachTexts(element);
  const controls = controlsIn(element);
  const { activeElement } = document;
  const current = activeElement instanceof HTMLElement ? controls.indexOf(activeElement) : -1;
  const next = trapFocusIndex(current, controls.length, event.shiftKey);
  const isNeighbour = current >= 0 && next === current + (event.shiftKey ? -1 : 1);
  if (isNeighbour) return;
  event.preventDefault();
  focus(controls[next]);
}

/** A text that is too long for its dialog is scrolled with the arrow keys, which needs the focus. Not every browser gives it. */
function letTabReachTexts(element: HTMLElement): void {
  for (const part of element.querySelectorAll<HTMLElement>('*')) {
    const scrolls =
      part.scrollHeight > part.clientHeight && /auto|scroll/.test(getComputedStyle(part).overflowY);
    if (scrolls && controlsIn(part).length === 0) part.tabIndex = 0;
  }
}

function focus(element: HTMLElement | undefined): void {
  element?.focus({ preventScroll: true });
}
