/** Remembers which rows of a list have been on screen, so that the others can put off loading their images. */
export type RowVisibilityStore = {
  setVisible(rowIds: Iterable<string>): void;
  hasBeenVisible(rowId: string): boolean;
  subscribe(rowId: string, listener: () => void): () => void;
};

const ALL_VISIBLE: RowVisibilityStore = {
  setVisible: () => {},
  hasBeenVisible: () => true,
  subscribe: () => () => {},
};

export function createRowVisibilityStore({ disableVirtualization = false } = {}): RowVisibilityStore {
  if (disableVirtualization) return ALL_VISIBLE;
  const seen = new Set<string>();
  const waiting = new Map<string, Set<() => void>>();
  return {
    setVisible(rowIds) {
      for (const rowId of rowIds) {
        if (seen.has(rowId)) continue;
        seen.add(rowId);
        for (const listener of [...(waiting.get(rowId) ?? [])]) listener();
      }
    },
    hasBeenVisible: (rowId) => seen.has(rowId),
    subscribe(rowId, listener) {
      const listeners = waiting.get(rowId) ?? new Set();
      waiting.set(rowId, listeners.add(listener));
      return () => {
        if (listeners.delete(listener) && listeners.size === 0) waiting.delete(rowId);
      };
    },
  };
}
