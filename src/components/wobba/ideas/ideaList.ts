/** The runner behind a list of ideas: loads them, and tells the machine what the user decides, one thing at a time. */
import { createStore } from 'zustand/vanilla';
import {
  decideIdea,
  type Idea,
  type IdeaDecision,
  type IdeasTarget,
  isHandledIdea,
  listIdeas,
} from '@/sync/personas/ideas';
import { errorText } from '@/utils/errorText';

export type IdeaListState = {
  ideas: readonly Idea[];
  /** Why the last load or decision failed. */
  error: string | null;
  loading: boolean;
  /** The decision on its way to the machine. */
  saving: IdeaDecision | null;
};

/** `beforeLeave` is called right before an idea that was accepted or rejected changes in the list. */
export function createIdeaList(ownerId: string, target: IdeasTarget, beforeLeave: () => void) {
  const store = createStore<IdeaListState>(() => ({ ideas: [], error: null, loading: true, saving: null }));
  /** Answers to an earlier generation come too late. */
  let generation = 0;

  /** The answer may be lost, and the decision made all the same: now, or by an earlier try. */
  const madeAnyway = async (id: string, decision: IdeaDecision, failure: unknown): Promise<Idea> => {
    const ideas = await listIdeas(ownerId, target).catch(() => []);
    const decided = ideas.find((idea) => idea.id === id && idea.status === decision);
    if (!decided) throw failure;
    return decided;
  };

  return {
    store,

    /** Does nothing while a decision is on its way: the answer could be older than the decision. */
    async load(): Promise<void> {
      if (store.getState().saving) return;
      generation += 1;
      const asked = generation;
      store.setState({ loading: true, error: null });
      const outcome = await listIdeas(ownerId, target).then(
        (ideas) => ({ ideas, error: null }),
        (failure: unknown) => ({ error: namedError(failure) }),
      );
      if (asked === generation) store.setState({ ...outcome, loading: false });
    },

    /** The idea as the machine keeps it now, also after the list was left. Null when nothing was decided. */
    async decide(id: string, decision: IdeaDecision): Promise<Idea | null> {
      const { ideas, loading, saving } = store.getState();
      const listed = ideas.find((idea) => idea.id === id);
      if (!listed || listed.ownerId !== ownerId || isHandledIdea(listed) || loading || saving) return null;
      const asked = generation;
      store.setState({ saving: decision });
      try {
        const decided = await decideIdea(listed, decision, target).catch((failure: unknown) =>
          madeAnyway(id, decision, failure),
        );
        if (asked !== generation) return decided;
        if (isHandledIdea(decided)) beforeLeave();
        store.setState(({ ideas }) => ({
          ideas: ideas.map((idea) => (idea.id === decided.id ? decided : idea)),
          error: null,
          saving: null,
        }));
        return decided;
      } catch (failure) {
        if (asked === generation) store.setState({ error: namedError(failure), saving: null });
        return null;
      }
    },

    /** Drops the answers that are still on their way. A later `load` begins anew. */
    stop(): void {
      generation += 1;
      store.setState({ saving: null });
    },
  };
}

function namedError(failure: unknown): string {
  return failure instanceof Error ? `${failure.name}: ${errorText(failure)}` : errorText(failure);
}
