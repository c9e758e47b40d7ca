/** Loads the completed steps of a conversation's plan page by page, since there can be many. */
import { createStore, type StoreApi } from 'zustand/vanilla';
import { completedPage } from '@/sync/transcript/reducer/planTodos';
import type { LivePlan, PlanItem } from '@/sync/transcript/reducer/reducerTypes';
import { asError, errorText } from '@/utils/errorText';

export type CompletedTodosState = {
  rows: readonly PlanItem[];
  /** The total number of completed steps, or null if it is unknown. */
  count: number | null;
  /** The offset of the next page, or null after the last one. */
  nextOffset: number | null;
  loading: boolean;
  error: Error | null;
};

type Page = { rows: PlanItem[]; nextOffset: number | null; planRevision?: unknown; count?: number };

export type CompletedTodosPager = {
  store: StoreApi<CompletedTodosState>;
  /** Does nothing while a page is loading, and after the last one. */
  loadMore: () => Promise<void>;
};

const PLAN_CHANGED = 'PLAN_REVISION_CHANGED';

/** The count that shows until a page has reported it. */
export function baselineCompletedCount(plan: LivePlan | null | undefined): number | null {
  if (!plan) return 0;
  if (plan.countsStale) return null;
  return plan.completedCount ?? plan.todos.filter(({ status }) => status === 'completed').length;
}

/**
 * Loads the pages of a plan in its current revision.
 * @param ask resolves with null if the machine doesn't support pages, which are then taken from `plan`
 * @param isCurrent returns false once the account, the conversation or its plan has changed, so that answers are dropped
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
      // The loaded pages no longer match the next ones.
      if (errorText(error).includes(PLAN_CHANGED)) {
        planRevision = undefined;
        store.setState({ rows: [], nextOffset: 0 });
      }
      store.setState({ error: asError(error) });
    } finally {
      store.setState({ loading: false });
    }
  }
  return { store, loadMore };
}
