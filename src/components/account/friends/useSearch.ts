import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { createSearchRun, type SearchState } from './searchRun';

/** Searches for the typed text. `search` must keep its identity, since a new function starts a new search. */
export function useSearch<Result>(
  query: string,
  search: (query: string) => Promise<readonly Result[]>,
): SearchState<Result> {
  const [run] = useState(() => createSearchRun<Result>());
  useEffect(() => run.setQuery(query, search), [run, query, search]);
  useEffect(() => run.stop, [run]);
  return useStore(run.store);
}
