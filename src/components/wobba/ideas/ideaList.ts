/** The runner behind a list of ideas. It loads them and sends the user's decisions to the machine, one at a time. */
import { createStore } from 'zustand/vanilla';
import {
  decideIdea,
  type Idea,
  type IdeaDecision,
  type IdeasTarget,
  isHandledIdea,
  listIdeas,
} from '@/sync/personas/ideas';
import { asError } from '@/utils/errorText';

export type IdeaListState = {
  ideas: readonly Idea[];
  /** The failure of the last load or decision. */
  error: Error | null;
  loading: boolean;
  /** The decision that is being sent to the machine. */
  saving: IdeaDecision | null;
};

/** `beforeLeave` is called right before an accepted or rejected idea changes in the list. */
export function createIdeaList(ownerId: string, target: IdeasTarget, beforeLeave: () => void) {
  const store = createStore<IdeaListState>(() => ({ ideas: [], error: null, loading: true, saving: null }));
  /** Answers from an earlier generation are dropped. */
  let generation = 0;

  return {
    store,

    /** Does nothing while a decision is being sent, since the list could be older than the decision. */
    async load(): Promise<void> {
      if (store.getState().saving) return;
      generation += 1;
      const requestGeneration = generation;
      store.setState({ loading: true, error: null });
      const outcome = await listIdeas(ownerId, target).then(
        (ideas) => ({ ideas, error: null }),
        (failure: unknown) => ({ error: asError(failure) }),
      );
      if (requestGeneration === generation) store.setState({ ...outcome, loading: false });
    },

    /**
     * Returns the idea as the machine has stored it, also after the list was left. Returns null if nothing
     * was decided.
     */
    async decide(id: string, decision: IdeaDecision): Promise<Idea | null> {
      const { ideas, loading, saving } = store.getState();
      const listed = ideas.find((idea) => idea.id === id);
      if (!listed || listed.ownerId !== ownerId || isHandledIdea(listed) || loading || saving) return null;
      const requestGeneration = generation;
      store.setState({ saving: decision });
      try {
        const decided = await decideIdea(listed, decision, target);
        if (requestGeneration !== generation) return decided;
        if (isHandledIdea(decided)) beforeLeave();
        store.setState(({ ideas }) => ({
          ideas: ideas.map((idea) => (idea.id === decided.id ? decided : idea)),
          error: null,
          saving: null,
        }));
        return decided;
      } catch (failure) {
        if (requestGeneration === generation) store.setState({ error: asError(failure), saving: null });
        return null;
      }
    },

    /** Drops the answers to all pending requests. `load` starts again. */
    stop(): void {
      generation += 1;
      store.setState({ saving: null });
    },
  };
}
