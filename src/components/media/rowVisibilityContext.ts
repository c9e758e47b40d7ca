/*
 * Re-renders a component inside a list row once the store that the context supplies reports that
 * row as seen. Without a provider, the subscription does nothing.
 */
import { createContext, use, useSyncExternalStore } from 'react';
import type { RowVisibilityStore } from './rowVisibilityStore';

export const RowVisibilityContext = createContext<{ store: RowVisibilityStore; rowId: string } | null>(null);

/** True outside of a row. */
export function useRowHasBeenVisible(): boolean {
  const row = use(RowVisibilityContext);
  const read = () => row?.store.hasBeenVisible(row.rowId) ?? true;
  return useSyncExternalStore(
    (listener) => row?.store.subscribe(row.rowId, listener) ?? (() => {}),
    read,
    read,
  );
}
