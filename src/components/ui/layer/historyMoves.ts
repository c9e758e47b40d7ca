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

let isReporting = false;

/** Whether a listener is being called: what it closes was not cancelled by the user, who may press Forward. */
export const isHistoryMove = () => isReporting;

/** Returns the function that removes the listener. In the phone apps there is nothing to report. */
export function onHistoryMove(listener: () => void): () => void {
  if (typeof history === 'undefined') return () => {};
  const handle = (event: Event) => {
    if (event === ownMove) return;
    isReporting = true;
    try {
      listener();
    } finally {
      isReporting = false;
    }
  };
  addEventListener('popstate', handle);
  return () => removeEventListener('popstate', handle);
}
