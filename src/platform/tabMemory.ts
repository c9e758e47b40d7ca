/** Short notes that outlive a reload of this browser tab, and that no other window sees. */

export function readTabMemory(key: string): string | null {
  try {
    return sessionStorage.getItem(key);
  } catch {
    // The browser may forbid it.
    return null;
  }
}

export function writeTabMemory(key: string, note: string | null): void {
  try {
    if (note === null) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, note);
  } catch {
    // The next load begins afresh.
  }
}
