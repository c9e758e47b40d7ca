/**
 * Makes the browser's Back lead to a page that the router's stack no longer holds. The page from which the user will go
 * back gets a second entry in the history. Back then reaches its first entry, from where the app moves forward to the
 * second, the one that the router knows, and runs its own way back.
 */
type CaughtBack = {
  /** Number of the first entry. */
  number: number;
  isShown: () => boolean;
  goBack: () => void;
};

const caught: CaughtBack[] = [];
/** Numbers of first entries, by the id that the router has given to both. */
const firstEntries = new Map<unknown, number>();
/** First entries that the user has gone back past: they are met again on the way forward. */
const passed = new Set<number>();
/** What to do once the second entry is reached again. */
let returning: { id: unknown; goBack: () => void } | null = null;
/** Starts at the current time, because the numbers in the history outlive a reload. */
let lastNumber = Date.now();

/** Must be called before the router begins to listen: a window calls its listeners in their order. */
export function watchBack(): void {
  if (typeof window !== 'undefined') window.addEventListener('popstate', answer);
}

/**
 * Sets the way back from the page that shows now.
 * @param isShown whether that page still shows
 * @param goBack is called once, in place of what the router would do
 */
export function catchBack(isShown: () => boolean, goBack: () => void): void {
  const { state } = history;
  const earlier = firstEntries.get(state?.id);
  const number = earlier ?? ++lastNumber;
  caught.push({ number, isShown, goBack });
  if (earlier !== undefined) return;
  firstEntries.set(state?.id, number);
  // The router knows an entry by its state, and takes both for the same one.
  history.replaceState({ ...state, caughtBack: number }, '');
  history.pushState(state, '');
}

/** Runs the way back from within the app. Returns false when none was set for the page that shows. */
export function followCaughtBack(): boolean {
  const latest = takeCaught(() => true);
  latest?.goBack();
  return latest !== undefined;
}

/** Removes and returns the latest way back for the page that shows. */
function takeCaught(isWanted: (back: CaughtBack) => boolean): CaughtBack | undefined {
  const index = caught.findLastIndex((back) => isWanted(back) && back.isShown());
  return index < 0 ? undefined : caught.splice(index, 1)[0];
}

function answer(event: PopStateEvent): void {
  const { id, caughtBack: number } = event.state ?? {};
  const arrived = returning;
  returning = null;
  if (typeof number !== 'number') {
    // Another id is that of a page to which the user has gone on meanwhile.
    if (arrived?.id !== id || !arrived) return;
    event.stopImmediatePropagation();
    arrived.goBack();
    return;
  }

  event.stopImmediatePropagation();
  if (passed.delete(number)) {
    history.forward();
    return;
  }
  const back = takeCaught((one) => one.number === number);
  if (back) {
    returning = { id, goBack: back.goBack };
    history.forward();
    return;
  }
  // The user comes from another page, or the app was reloaded since.
  passed.add(number);
  history.back();
}
