/** Keeps the keyboard inside the topmost layer of a browser's window, and gives the focus back when it closes. */
import { trapFocusIndex } from '../sheet/sheetRules';
import { onHistoryMove } from './historyMoves';
import { layerHost } from './layerHost';

type OpenLayer = {
  element: HTMLElement;
  /** What had the focus before. */
  opener: EventTarget | null;
  requestClose: () => void;
};

const layers: OpenLayer[] = [];
/** What the focus left with its last move. */
let focusedBefore: EventTarget | null = null;
let hearsKeys = false;

if (typeof document !== 'undefined') document.addEventListener('focusin', followFocus);

/** `initialFocus` counts the controls inside; without it the layer itself takes the focus. Gives what ends it. */
export function holdFocus(
  element: HTMLElement,
  {
    initialFocus,
    requestClose,
    followsHistory = true,
  }: {
    initialFocus?: number;
    requestClose: () => void;
    /** Asks it to close when the user goes back in the browser. Not for a screen of the router, which goes by itself. */
    followsHistory?: boolean;
  },
): () => void {
  hearKeys();
  // A field that asks for the focus has it by now.
  const hasFocus = element.contains(document.activeElement);
  const layer: OpenLayer = {
    element,
    opener: hasFocus ? focusedBefore : document.activeElement,
    requestClose,
  };
  layers.push(layer);
  // The screen that it belongs to is about to go.
  const stopHearingHistory = followsHistory ? onHistoryMove(requestClose) : () => {};
  if (!hasFocus) {
    const control = controlsIn(element)[initialFocus ?? -1];
    focus(control ?? element);
    // Typing goes on in its place.
    if (control instanceof HTMLInputElement) control.select();
  }

  return () => {
    stopHearingHistory();
    layers.splice(layers.indexOf(layer), 1);
    for (const other of layers) if (contains(element, other.opener)) other.opener = layer.opener;
    const { activeElement } = document;
    if (activeElement !== document.body && !element.contains(activeElement)) return;
    if (layer.opener instanceof HTMLElement && layer.opener.isConnected) giveBack(layer.opener);
    else focus(layers.at(-1)?.element);
  };
}

/**
 * React dispatches no events while it takes elements out, which is when layers close. The control, such as a field that offers
 * something for what is typed, hears right afterwards that it has the focus again.
 */
function giveBack(opener: HTMLElement): void {
  focus(opener);
  queueMicrotask(() => {
    const hasFocus = document.activeElement === opener;
    if (hasFocus) opener.dispatchEvent(new FocusEvent('focusin', { bubbles: true }));
  });
}

/** The one that has the keyboard; none while only the page is open. */
export function topLayer(): HTMLElement | undefined {
  return layers.at(-1)?.element;
}

/** Screens beneath may ask for the focus at any time: it returns to where it was. Dialogs drawn by others keep theirs. */
function followFocus({ target, relatedTarget }: FocusEvent): void {
  focusedBefore = relatedTarget;
  const top = layers.at(-1);
  if (!top || !(target instanceof Element) || top.element.contains(target)) return;
  if (layerHost().contains(target) || target.closest('[aria-modal="true"]')) return;
  const wasInside = relatedTarget instanceof HTMLElement && top.element.contains(relatedTarget);
  focus(wasInside ? relatedTarget : top.element);
}

/** After React's own listeners on the host, so that a control inside can keep a key for itself. */
function hearKeys(): void {
  if (hearsKeys) return;
  hearsKeys = true;
  layerHost().addEventListener('keydown', onKey);
  // With the focus lost, keys go to the page.
  document.addEventListener('keydown', onKey);
}

function onKey(event: KeyboardEvent): void {
  const top = layers.at(-1);
  // Escape also ends the composing of a character.
  if (!top || event.defaultPrevented || event.isComposing) return;
  if (event.key === 'Escape') {
    event.preventDefault();
    top.requestClose();
  } else if (event.key === 'Tab') {
    wrapFocus(top.element, event);
  } else if (event.key === 'Enter' && event.repeat && event.target instanceof HTMLButtonElement) {
    // The key that opened a dialog must not answer it too, however long it is held.
    event.preventDefault();
  }
}

/** From the last control to the first and back. In between the browser knows best. */
function wrapFocus(element: HTMLElement, event: KeyboardEvent): void {
  const controls = controlsIn(element);
  const { activeElement } = document;
  const current = activeElement instanceof HTMLElement ? controls.indexOf(activeElement) : -1;
  const next = trapFocusIndex(current, controls.length, event.shiftKey);
  const isNeighbour = current >= 0 && next === current + (event.shiftKey ? -1 : 1);
  if (isNeighbour) return;
  event.preventDefault();
  focus(controls[next]);
}

function controlsIn(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>('*')].filter(
    (control) => control.tabIndex >= 0 && !control.matches(':disabled') && isRendered(control),
  );
}

/** Older WebKit has no `checkVisibility`. */
function isRendered(element: HTMLElement): boolean {
  return element.checkVisibility?.() ?? element.getClientRects().length > 0;
}

function contains(element: HTMLElement, target: EventTarget | null): boolean {
  return target instanceof Node && element.contains(target);
}

function focus(element: HTMLElement | undefined): void {
  element?.focus({ preventScroll: true });
}
