/** The runner behind `useSearch`. It searches when the user pauses typing, and sends one request at a time. */
import { createStore } from 'zustand/vanilla';

export type SearchState<Result> = { results: readonly Result[]; isSearching: boolean };

type Search<Result> = (query: string) => Promise<readonly Result[]>;

const REST_MS = 300;
const RETRY_MIN_MS = 1_000;
const RETRY_MAX_MS = 30_000;

export function createSearchRun<Result>() {
  const store = createStore<SearchState<Result>>(() => ({ results: [], isSearching: false }));
  const known = new Map<string, readonly Result[]>();
  let text = '';
  let search: Search<Result> | null = null;
  /** Waits for a pause in typing, or for the next attempt after a failed search. */
  let timer: ReturnType<typeof setTimeout> | undefined;
  let hasRested = false;
  let retryMs = RETRY_MIN_MS;
  let isInFlight = false;

  const answerTo = (query: string) => (query.trim() ? known.get(query) : []);

  const ask = async (): Promise<void> => {
    hasRested = true;
    // The running request starts another one when it ends.
    if (isInFlight || !search) return;
    const query = text;
    isInFlight = true;
    const results = await search(query).catch(() => null);
    isInFlight = false;
    if (!search) return;
    if (results) known.set(query, results);

    if (query === text) {
      clearTimeout(timer);
      if (results) {
        store.setState({ results, isSearching: false });
      } else {
        timer = setTimeout(ask, retryMs);
        retryMs = Math.min(retryMs * 2, RETRY_MAX_MS);
      }
    } else if (!answerTo(text)) {
      // The results of an earlier text are shown until those of the latest text arrive.
      if (results) store.setState({ results });
      if (hasRested) await ask();
    }
  };

  return {
    store,
    setQuery(query: string, by: Search<Result>): void {
      clearTimeout(timer);
      if (by !== search) known.clear();
      text = query;
      search = by;
      hasRested = false;
      retryMs = RETRY_MIN_MS;
      const results = answerTo(query);
      if (results) {
        store.setState({ results, isSearching: false });
      } else {
        store.setState({ isSearching: true });
        timer = setTimeout(ask, REST_MS);
      }
    },
    stop(): void {
      clearTimeout(timer);
      search = null;
    },
  };
}
