/** The finished steps of a conversation's plan, page by page. There can be many, so that its machine sends them on request. */
import { createStore, type StoreApi } from 'zustand/vanilla';
import { completedPage } from '@/sync/transcript/reducer/planTodos';
import type { LivePlan, PlanItem } from '@/sync/transcript/reducer/reducerTypes';
import { errorText } from '@/utils/errorText';

export type CompletedTodosState = {
  rows: readonly PlanItem[];
  /** How many there are in all; null when that can't be told. */
  count: number | null;
  /** Where the next page begins; null after the last. */
  nextOffset: number | null;
  loading: boolean;
  error: string | null;
};

type Page = { rows: PlanItem[]; nextOffset: number | null; planRevision?: unknown; count?: number };

export type CompletedTodosPager = {
  store: StoreApi<CompletedTodosState>;
  /** Does nothing while a page is on its way, and after the last. */
  loadMore: () => Promise<void>;
};

const PLAN_CHANGED = 'PLAN_REVISION_CHANGED';

/** The count to show before a page has told it. */
export function baselineCompletedCount(plan: LivePlan | null | undefined): number | null {
  if (!plan) return 0;
  if (plan.countsStale) return null;
  return plan.completedCount ?? plan.todos.filter(({ status }) => status === 'completed').length;
}

/**
 * The pages of one state of a plan.
 * @param ask gives null when the machine can't send pages: they are then cut from the plan at hand
 * @param isCurrent false once the account, the conversation or its plan has changed; answers are then dropped
 */
export function createCompletedTodosPager({
  plan,
  ask,
  isCurrent,
}: {
  plan: LivePlan | null | undefined;
  ask: (request: { offset: number; planRevision: unknown }) => Promise<Page | null>;
  isCurrent: () => boolean;
}): CompletedTodosPager {
  const baseline = baselineCompletedCount(plan);
  const store = createStore<CompletedTodosState>(() => ({
    rows: [],
    count: baseline,
    nextOffset: 0,
    loading: false,
    error: null,
  }));
  let planRevision: unknown;

  async function loadMore(): Promise<void> {
    const { loading, nextOffset: offset } = store.getState();
    if (loading || offset === null || !isCurrent()) return;
    store.setState({ loading: true, error: null });
    try {
      const page: Page = (await ask({ offset, planRevision })) ?? completedPage(plan?.todos ?? [], offset);
      if (!isCurrent()) return;
      planRevision = page.planRevision;
      store.setState(({ rows }) => ({
        rows: [...rows, ...page.rows],
        count: page.count ?? baseline,
        nextOffset: page.nextOffset,
      }));
    } catch (error) {
      if (!isCurrent()) return;
      const text = errorText(error);
      // What was loaded no longer fits what follows.
      if (text.includes(PLAN_CHANGED)) {
        planRevision = undefined;
        store.setState({ rows: [], nextOffset: 0 });
      }
      store.setState({ error: error instanceof Error ? `${error.name}: ${text}` : text });
    } finally {
      store.setState({ loading: false });
    }
  }
  return { store, loadMore };
}
