/** Searches the marketplace of skills while someone types. */
import { createStore } from 'zustand/vanilla';
import type { HubSkill } from '../ops/skills';

export type HubSearchState = {
  text: string;
  /** Null while nothing is searched for. They stay until the next answer. */
  results: readonly HubSkill[] | null;
  searching: boolean;
  /** Why the latest search found nothing, where it failed. */
  error: unknown;
};

const TYPING_PAUSE_MS = 500;

const IDLE: HubSearchState = { text: '', results: null, searching: false, error: null };

/** Without a machine (`find` is null) nothing is searched. */
export function createHubSearch(find: ((query: string) => Promise<readonly HubSkill[]>) | null) {
  const store = createStore<HubSearchState>(() => IDLE);
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** Only the latest search counts. */
  let latest = 0;

  async function search(query: string): Promise<void> {
    if (!find) return;
    const own = ++latest;
    store.setState({ searching: true });
    const found = await find(query).then(
      (results) => ({ results, error: null }),
      (error: unknown) => ({ results: [], error }),
    );
    if (own === latest) store.setState({ ...found, searching: false });
  }

  function type(text: string, pauseMs: number): void {
    clearTimeout(timer);
    const query = text.trim();
    if (!query) {
      latest++;
      store.setState({ ...IDLE, text });
      return;
    }
    store.setState({ text });
    if (pauseMs > 0) timer = setTimeout(() => void search(query), pauseMs);
    else void search(query);
  }

  return {
    store,
    type: (text: string) => type(text, TYPING_PAUSE_MS),
    submit: () => type(store.getState().text, 0),
    update: (change: (results: readonly HubSkill[]) => readonly HubSkill[]) =>
      store.setState(({ results }) => ({ results: results && change(results) })),
    stop: () => {
      clearTimeout(timer);
      latest++;
    },
  };
}
