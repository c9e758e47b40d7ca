/** Reports when the user presses a browser's Back or Forward. */

/**
 * The router goes back by `history.go`. Its `popstate` event arrives late, and must not close a dialog that
 * has opened since.
 */
let awaitsOwnMove = false;
let ownMove: Event | null = null;

if (typeof history !== 'undefined') {
  const go = history.go.bind(history);
  history.go = (delta) => {
    awaitsOwnMove = true;
    go(delta);
  };
  addEventListener('popstate', (event) => {
    ownMove = awaitsOwnMove ? event : null;
    awaitsOwnMove = false;
  });
}

/** Returns the function that removes the listener. */
export function onHistoryMove(listener: () => void): () => void {
  const handle = (event: Event) => {
    if (event !== ownMove) listener();
  };
  addEventListener('popstate', handle);
  return () => removeEventListener('popstate', handle);
}
