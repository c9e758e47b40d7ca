/** Reports the reason of every rejected promise that nobody has caught. `take` returns whether it has dealt with it. */
export function onUncaughtRejection(take: (reason: unknown) => boolean): void {
  globalThis.addEventListener?.('unhandledrejection', (event) => {
    if (take(event.reason)) event.preventDefault();
  });
}
