/** Runs work when the main thread has nothing urgent to do. */
const waiting = new Map<string, () => void>();

export function idleTask(run: () => void): void {
  // Not every browser offers idle callbacks.
  if (typeof requestIdleCallback === 'function') requestIdleCallback(() => run());
  else setTimeout(run, 0);
}

/** A function that still waits under the same key is replaced. */
export function whenIdle(run: () => void, { key }: { key: string }): void {
  const isWaiting = waiting.has(key);
  waiting.set(key, run);
  if (isWaiting) return;
  idleTask(() => {
    const latest = waiting.get(key);
    waiting.delete(key);
    latest?.();
  });
}
