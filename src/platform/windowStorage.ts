/**
 * Texts that all windows of the desktop app share, under names that its native parts know too. The other windows are
 * notified of each change. Without such storage, as on phones, nothing is kept.
 */
export type WindowStorageChange = { key: string | null; text: string | null };

type StorageWindow = Pick<Window, 'addEventListener' | 'removeEventListener'>;

export const windowStorage = {
  read(key: string): string | null {
    try {
      return localStorage.getItem(key);
    } catch {
      // Where storage is missing or forbidden, the mere access throws.
      return null;
    }
  },

  /** False when the text could not be kept. */
  write(key: string, text: string): boolean {
    try {
      localStorage.setItem(key, text);
      return true;
    } catch {
      return false;
    }
  },

  remove(key: string): void {
    try {
      localStorage.removeItem(key);
    } catch {
      // Then there is nothing to remove either.
    }
  },
};

/**
 * Calls back when another window writes, until the returned function is called. The key is null when everything was
 * cleared.
 */
export function onWindowStorageChange(
  listener: (change: WindowStorageChange) => void,
  target: StorageWindow | undefined = typeof window === 'undefined' ? undefined : window,
): () => void {
  const handleChange = ({ key, newValue }: StorageEvent) => listener({ key, text: newValue });
  target?.addEventListener?.('storage', handleChange);
  return () => target?.removeEventListener?.('storage', handleChange);
}
