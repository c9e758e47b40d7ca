/**
 * Follows the user through a browser's history. While a dialog, a menu or a drawer is open, Back and Forward close it and
 * lead nowhere else.
 */

type Entry = {
  /** The router's name for the entry. */
  id?: string;
  /** Counts the entries of one document, so that a move's direction is known. */
  position?: number;
};

const moveListeners = new Set<(left: string) => void>();
/** How to close each open layer, the newest last. */
const openLayers: (() => void)[] = [];

const isBrowser = typeof history !== 'undefined';
let current: Entry = isBrowser ? entryOf(history.state) : {};

/**
 * The router goes back by `history.go`. Its `popstate` event arrives late, and must not close a dialog that
 * has opened since.
 */
let awaitsOwnMove = false;
/** Whether the browser is on its way back to the entry with the open layer. */
let isReturning = false;
/** Whether the next entry replaces the current one. */
let takesOver = false;

const go = isBrowser ? history.go.bind(history) : () => {};

if (isBrowser) {
  history.go = (delta) => {
    awaitsOwnMove = true;
    go(delta);
  };
  const [push, replace] = [history.pushState.bind(history), history.replaceState.bind(history)];
  history.pushState = (state, ...rest) => {
    if (takesOver) return history.replaceState(state, ...rest);
    current = { ...state, position: positionOf(current) + 1 };
    push(current, ...rest);
  };
  history.replaceState = (state, ...rest) => {
    takesOver = false;
    current = { ...state, position: positionOf(current) };
    replace(current, ...rest);
  };
  // The router listens too, and in a later phase.
  addEventListener('popstate', follow, { capture: true });
}

/**
 * Calls the listener with the id of the entry that the user has left by Back or Forward, before the router follows.
 * Returns the function that removes it. In the phone apps there is nothing to report.
 */
export function onHistoryMove(listener: (left: string) => void): () => void {
  moveListeners.add(listener);
  return () => {
    moveListeners.delete(listener);
  };
}

/** Lets Back and Forward close a layer that has just opened. Returns the function that ends this. */
export function closeOnHistoryMove(close: () => void): () => void {
  if (!isBrowser) return () => {};
  const layer = () => close();
  openLayers.push(layer);
  // From the first entry, Back would leave the document without an event. The app's own Back goes past this twin.
  if (positionOf(current) === 0) history.pushState(current, '');
  return () => {
    openLayers.splice(openLayers.indexOf(layer), 1);
  };
}

/**
 * Lets the router's next entry replace the current one. Returns false at the first entry: the router takes the replaced one
 * for still there, and could leave the app by going back to it.
 */
export function takeOverEntry(): boolean {
  takesOver = positionOf(current) > 0;
  return takesOver;
}

function follow(event: PopStateEvent): void {
  const isOwnMove = awaitsOwnMove;
  const hasReturned = isReturning;
  awaitsOwnMove = false;
  isReturning = false;
  const next = entryOf(event.state);
  // Entries that are older than this module have no position.
  const distance = (next.position ?? positionOf(current) - 1) - positionOf(current);

  if (hasReturned && distance === 0) {
    event.stopImmediatePropagation();
    openLayers.at(-1)?.();
    return;
  }
  if (!isOwnMove && !hasReturned && distance !== 0 && event.state) {
    if (openLayers.length > 0) {
      event.stopImmediatePropagation();
      isReturning = true;
      go(-distance);
      return;
    }
    if (next.id && next.id === current.id) {
      event.stopImmediatePropagation();
      current = next;
      go(Math.sign(distance));
      return;
    }
  }
  const { id = '' } = current;
  current = next;
  if (!isOwnMove) for (const listener of [...openLayers, ...moveListeners]) listener(id);
}

function entryOf(state: unknown): Entry {
  return typeof state === 'object' && state ? state : {};
}

function positionOf({ position = 0 }: Entry): number {
  return position;
}
