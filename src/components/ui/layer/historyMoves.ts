/** Tells when the user presses a browser's Back or Forward. */

/** The router goes back with `history.go`, whose late `popstate` must not close a dialog that has opened since. */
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
  const hear = (event: Event) => {
    if (event !== ownMove) listener();
  };
  addEventListener('popstate', hear);
  return () => removeEventListener('popstate', hear);
}
