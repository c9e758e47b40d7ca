import { windowStorage } from './windowStorage';

/**
 * Calls back whenever another page of the same browser changes a key of `localStorage`, for as long as the app runs.
 * Both texts are null when the whole storage was cleared. On phones the listener is never called.
 */
export function onStorageChange(
  key: string,
  listener: (before: string | null, after: string | null) => void,
): void {
  globalThis.addEventListener?.('storage', (change) => {
    if (change.key === key || change.key === null) listener(change.oldValue, change.newValue);
  });

  // WebKit drops the storage events of a page that waits in the back-forward cache.
  let whenHidden: string | null = null;
  globalThis.addEventListener?.('pagehide', () => {
    whenHidden = windowStorage.read(key);
  });
  globalThis.addEventListener?.('pageshow', ({ persisted }) => {
    if (!persisted) return;
    const text = windowStorage.read(key);
    if (text !== whenHidden) listener(whenHidden, text);
  });
}
