/**
 * What a persona's list of work items, the head, leaves out: its earlier finished items ("done") and the closed threads
 * that belong to no item ("history"). Both are loaded page by page, by the machine or, if it is too old, by the app.
 */
import {
  headDoneCount,
  WORK_ITEMS_DONE_PAGE,
  type WobbaWorkItem,
  type WobbaWorkItemsResponse,
  type WorkItemThread,
} from './workItemRecords';

/** With this many finished items, the head of an older machine may not hold them all. */
const LEGACY_DONE_CAP = WORK_ITEMS_DONE_PAGE;
const RECENT_UNLINKED_MS = 24 * 60 * 60 * 1000;
const RECENT_UNLINKED_CAP = 5;
/** The cursor of a section that the app pages itself. */
export const LOCAL_CURSOR = 'local';

export type PageSlot<Row> = {
  /** The newest first. */
  rows: readonly Row[];
  /** A page has been merged in. */
  started: boolean;
  nextCursor: string | null;
  loading: boolean;
  failed: boolean;
};

export type WorkItemPages = {
  done: PageSlot<WobbaWorkItem>;
  history: PageSlot<WorkItemThread>;
  /** Items that the user has removed: a head or a page that was requested earlier may still contain them. */
  removedTodoIds: ReadonlySet<string>;
};

export type PageView<Row> = {
  rows: readonly Row[];
  hasMore: boolean;
  loading: boolean;
  failed: boolean;
  total: number;
};

export type WorkItemPageViews = { done: PageView<WobbaWorkItem>; history: PageView<WorkItemThread> };

/** The closed unlinked threads that the app took out of an older machine's head, the newest first. */
export type LegacyRest = { history: readonly WorkItemThread[] };

const EMPTY_SLOT: PageSlot<never> = {
  rows: [],
  started: false,
  nextCursor: null,
  loading: false,
  failed: false,
};
export const EMPTY_PAGES: WorkItemPages = {
  done: EMPTY_SLOT,
  history: EMPTY_SLOT,
  removedTodoIds: new Set(),
};

/** Adds the rows that the slot doesn't have yet. */
export function withDoneRows(
  slot: PageSlot<WobbaWorkItem>,
  rows: readonly WobbaWorkItem[],
  nextCursor: string | null,
) {
  return mergeSlot(slot, rows, nextCursor, { keyOf: todoIdOf, timeOf: ({ updatedAtMs }) => updatedAtMs });
}

export function withHistoryRows(
  slot: PageSlot<WorkItemThread>,
  rows: readonly WorkItemThread[],
  nextCursor: string | null,
) {
  return mergeSlot(slot, rows, nextCursor, { keyOf: threadIdOf, timeOf: ({ createdAtMs }) => createdAtMs });
}

/** Rows that leave the head must not vanish from a section that shows what comes after it. */
export function carryOverPages(
  pages: WorkItemPages,
  earlier: WobbaWorkItemsResponse,
  head: WobbaWorkItemsResponse,
): WorkItemPages {
  let { done, history } = pages;
  if (done.started) {
    const kept = new Set([...head.items.map(todoIdOf), ...pages.removedTodoIds]);
    const left = earlier.items.filter(
      ({ todoId, todoStatus }) => todoStatus === 'completed' && !kept.has(todoId),
    );
    if (left.length > 0) done = withDoneRows(done, left, done.nextCursor);
  }
  if (history.started) {
    const kept = new Set([
      ...head.unlinked.threads.map(threadIdOf),
      ...head.items.flatMap(({ threadIds }) => threadIds),
    ]);
    const left = earlier.unlinked.threads.filter(({ threadId }) => !kept.has(threadId));
    if (left.length > 0) history = withHistoryRows(history, left, history.nextCursor);
  }
  return done === pages.done && history === pages.history ? pages : { ...pages, done, history };
}

export function pageViews(head: WobbaWorkItemsResponse, pages: WorkItemPages): WorkItemPageViews {
  const { done, history, removedTodoIds } = pages;
  const { doneNextCursor, doneTotal, unlinkedClosedCount } = head;
  const shownItems = new Set([...head.items.map(todoIdOf), ...removedTodoIds]);
  const shownThreads = new Set(head.unlinked.threads.map(threadIdOf));
  return {
    done: {
      rows: done.rows.filter(({ todoId }) => !shownItems.has(todoId)),
      hasMore: Boolean(done.started ? done.nextCursor : doneNextCursor),
      loading: done.loading,
      failed: done.failed,
      total: doneTotal,
    },
    history: {
      rows: history.rows.filter(({ threadId }) => !shownThreads.has(threadId)),
      hasMore: history.started ? Boolean(history.nextCursor) : unlinkedClosedCount > 0,
      loading: history.loading,
      failed: history.failed,
      total: unlinkedClosedCount,
    },
  };
}

/** An older machine sends every thread. What matters now stays in the head, the rest becomes the history. */
export function capLegacyHead(
  response: WobbaWorkItemsResponse,
  nowMs: number,
): { head: WobbaWorkItemsResponse; rest: LegacyRest } {
  const cards = response.unlinked.cards.filter(({ open }) => open);
  const asking = new Set(cards.map(({ threadId }) => threadId));
  const threads: WorkItemThread[] = [];
  const history: WorkItemThread[] = [];
  let recent = 0;
  for (const thread of newestFirst(response.unlinked.threads, ({ createdAtMs }) => createdAtMs)) {
    const { state, threadId, createdAtMs } = thread;
    const isEnded = state === 'handed_back' || state === 'failed' || state === 'stopped';
    const isNeeded = state === 'running' || asking.has(threadId);
    const isRecent =
      isEnded && !isNeeded && nowMs - createdAtMs < RECENT_UNLINKED_MS && recent < RECENT_UNLINKED_CAP;
    if (isRecent) recent += 1;
    (isNeeded || isRecent ? threads : history).push(thread);
  }
  const doneTotal = headDoneCount(response);
  const head = {
    ...response,
    unlinked: { threads, cards },
    doneTotal,
    doneNextCursor: doneTotal >= LEGACY_DONE_CAP ? LOCAL_CURSOR : null,
    unlinkedClosedCount: history.length,
  };
  return { head, rest: { history } };
}

export function legacyHistoryPage({ history }: LegacyRest, cursor: string | null, limit: number) {
  const start = Number(cursor) || 0;
  const rows = history.slice(start, start + limit);
  const end = start + rows.length;
  return { rows, nextCursor: end < history.length ? String(end) : null };
}

function mergeSlot<Row>(
  slot: PageSlot<Row>,
  rows: readonly Row[],
  nextCursor: string | null,
  { keyOf, timeOf }: { keyOf: (row: Row) => string; timeOf: (row: Row) => number },
): PageSlot<Row> {
  const knownKeys = new Set(slot.rows.map(keyOf));
  const added = rows.filter((row) => !knownKeys.has(keyOf(row)));
  return {
    rows: newestFirst([...slot.rows, ...added], timeOf),
    started: true,
    nextCursor,
    loading: false,
    failed: false,
  };
}

function newestFirst<Row>(rows: readonly Row[], timeOf: (row: Row) => number): Row[] {
  return [...rows].sort((a, b) => timeOf(b) - timeOf(a));
}

function todoIdOf({ todoId }: WobbaWorkItem): string {
  return todoId;
}

function threadIdOf({ threadId }: WorkItemThread): string {
  return threadId;
}
