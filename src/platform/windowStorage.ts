/**
 * Texts that all windows of the desktop app share, under names that its native parts know too. The other windows hear of
 * each change. Without such storage, as on phones, nothing is kept.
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

/** Hears what other windows write, until the returned function is called. The key is null when they cleared everything. */
export function onWindowStorageChange(
  listener: (change: WindowStorageChange) => void,
  target: StorageWindow | undefined = typeof window === 'undefined' ? undefined : window,
): () => void {
  const hear = ({ key, newValue }: StorageEvent) => listener({ key, text: newValue });
  target?.addEventListener?.('storage', hear);
  return () => target?.removeEventListener?.('storage', hear);
}
