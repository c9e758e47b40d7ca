/** The app's log in memory, for the developer's log screen. Write to it with `frontendLog`. */
const KEPT_LINES = 5000;
/** Old lines go in blocks, so that a full log costs no more per line than an empty one. */
const DROPPED_AT_ONCE = 1000;

let lines: string[] = [];
/** Not `createListeners`, which writes to this log when a listener throws. */
const listeners = new Set<() => void>();

export const log = {
  log(text: string): void {
    lines.push(`${new Date().toISOString().slice(11, 23)} ${text}`);
    if (lines.length > KEPT_LINES) lines = lines.slice(DROPPED_AT_ONCE);
    notify();
  },
  /** Oldest first. */
  getLogs: (): string[] => [...lines],
  getCount: (): number => lines.length,
  clear(): void {
    lines = [];
    notify();
  },
  onChange(listener: () => void): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};

function notify(): void {
  for (const listener of [...listeners]) {
    try {
      listener();
    } catch {
      // Logging this failure would call the listener again.
    }
  }
}
