/** Remembers which rows of a list have been visible, so that the others can postpone loading their images. */
import { createKeyedListeners } from '@/utils/listeners';

export type RowVisibilityStore = {
  setVisible(rowIds: Iterable<string>): void;
  hasBeenVisible(rowId: string): boolean;
  subscribe(rowId: string, listener: () => void): () => void;
};

/**
 * Keeps no state, so one object serves every caller. Its listeners are never called, because the
 * answer can't change.
 */
const ALL_VISIBLE: RowVisibilityStore = {
  setVisible: () => {},
  hasBeenVisible: () => true,
  subscribe: () => () => {},
};

export function createRowVisibilityStore({ disableVirtualization = false } = {}): RowVisibilityStore {
  if (disableVirtualization) return ALL_VISIBLE;
  const seen = new Set<string>();
  const waiting = createKeyedListeners<string>('row visibility');
  return {
    setVisible(rowIds) {
      for (const rowId of rowIds) {
        if (seen.has(rowId)) continue;
        // This must come before `emit`: a listener reads `hasBeenVisible` again, and would still
        // get false otherwise. Ids are never removed, so a row emits at most once.
        seen.add(rowId);
        waiting.emit(rowId);
      }
    },
    hasBeenVisible: (rowId) => seen.has(rowId),
    subscribe: waiting.subscribe,
  };
}
