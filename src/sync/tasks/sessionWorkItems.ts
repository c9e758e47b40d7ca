/**
 * The work items of a conversation that belongs to no persona: its machine keeps none, so they are put together from
 * the agent's plan, the conversation's threads and the cards that wait for an answer.
 */
import { cardTitle, type DecisionCard } from '@/attention/decisionCard';
import { asJsonObject } from '@/utils/json';
import type { PlanItem } from '../transcript/reducer/reducerTypes';
import {
  deriveWobbaWorkItemDisplay,
  headDoneCount,
  type WobbaWorkItem,
  type WobbaWorkItemsResponse,
  type WorkItemCard,
  type WorkItemThread,
  workItemAttachments,
} from './workItemRecords';

export type SessionThread = {
  threadId: string;
  title: string;
  /**
   * Any text is accepted: threadStateOf turns what it does not list into 'unknown'.
   */
  status: string;
  agentId?: string | null;
  /** Epoch ms. */
  createdAt?: number;
  summary?: string | null;
  workdir?: string | null;
  worktree?: string | null;
  machine?: string | null;
};

/**
 * Works in two passes. The steps of the plan claim their threads first, then each card looks for
 * its step, partly through those claims, so the passes can't be swapped. Threads and cards that no
 * step gets end up in `unlinked`.
 */
export function buildSessionWorkItemsResponse({
  sessionId,
  todos,
  threads,
  awaiting,
}: {
  sessionId: string;
  todos: readonly PlanItem[];
  threads: readonly SessionThread[];
  awaiting: readonly DecisionCard[];
}): WobbaWorkItemsResponse {
  const threadsById = new Map(threads.map((thread) => [thread.threadId, workItemThread(thread)]));
  /** The item that works in a thread: of several that name it, the first. */
  const ownerOfThread = new Map<string, string>();
  const plan = todos.map((todo, index) => {
    const todoId = todo.id.trim() || `todo_${index}`;
    const threadId = todo.thread_id?.trim();
    // A thread is shown under one step only. A later step that names it stays without threads, and
    // the thread's cards go to the first.
    if (!threadId || ownerOfThread.has(threadId)) return { todo, todoId, threads: [] };
    ownerOfThread.set(threadId, todoId);
    // An unknown thread is made up for this step alone and is not added to `threadsById`, so it
    // can't turn up among the unlinked ones.
    return { todo, todoId, threads: [{ ...(threadsById.get(threadId) ?? unknownThread(threadId)), seq: 0 }] };
  });

  const cardsByTodo = new Map(plan.map(({ todoId }): [string, WorkItemCard[]] => [todoId, []]));
  const unlinkedCards: WorkItemCard[] = [];
  for (const source of awaiting) {
    const card = workItemCard(source);
    // A step named in the card's facts wins over the step that owns the card's thread. A name that
    // is not in the plan falls through to the thread. The '' fallbacks match nothing, as neither
    // map ever holds an empty key.
    const owner =
      cardsByTodo.get(namedTodoOf(source) ?? '') ??
      cardsByTodo.get(ownerOfThread.get(card.threadId ?? '') ?? '') ??
      unlinkedCards;
    owner.push(card);
  }

  // `planIndex` keeps the agent's order, and each step takes the list that the loop above has
  // filled.
  const items = plan.map((entry, planIndex) =>
    workItem({ ...entry, sessionId, planIndex, cards: cardsByTodo.get(entry.todoId) ?? [] }),
  );
  return {
    wobbaId: sessionId,
    mainThreadId: sessionId,
    revision: 1,
    items,
    unlinked: {
      threads: [...threadsById.values()].filter(({ threadId }) => !ownerOfThread.has(threadId)),
      cards: unlinkedCards,
    },
    doneTotal: headDoneCount({ items }),
    doneNextCursor: null,
    unlinkedClosedCount: 0,
  };
}

function workItem({
  todo: { status, content, note, waiting_on },
  todoId,
  threads,
  cards,
  sessionId,
  planIndex,
}: {
  todo: PlanItem;
  todoId: string;
  threads: WorkItemThread[];
  cards: WorkItemCard[];
  sessionId: string;
  planIndex: number;
}): WobbaWorkItem {
  // Only a thread this step has claimed counts here, so a second step that names the same finished
  // thread is not held to be handed back.
  const isHandedBack = threads.some(({ state }) => state === 'handed_back');
  // These fields go both into the item and into the derivation of `display`, so the two can't
  // disagree. Each card counts as open, since the cards come from those that await an answer.
  const state = {
    todoStatus: status,
    waitingOn: waiting_on === 'user' || waiting_on === 'external' ? waiting_on : null,
    acceptance: acceptanceOf(status, isHandedBack),
    openCardCount: cards.length,
  };
  const threadStates = threads.map((thread) => thread.state);
  return {
    ...state,
    todoId,
    wobbaId: sessionId,
    title: content,
    note: note?.trim() || null,
    display: deriveWobbaWorkItemDisplay({ ...state, threadStates }),
    threadIds: threads.map(({ threadId }) => threadId),
    cardIds: cards.map(({ cardId }) => cardId),
    threads,
    cards,
    planIndex,
    createdAtMs: 0,
    updatedAtMs: 0,
  };
}

/**
 * A completed step counts as accepted even when its thread has handed back a result; otherwise
 * that result still awaits review.
 */
function acceptanceOf(status: PlanItem['status'], isHandedBack: boolean): WobbaWorkItem['acceptance'] {
  if (status === 'completed') return 'accepted';
  return isHandedBack ? 'awaiting_review' : 'none';
}

/**
 * The folder fields are left out altogether when they are null or empty, while a missing summary
 * becomes null. A thread has one handback when it is done, else none.
 */
function workItemThread(thread: SessionThread): WorkItemThread {
  const { threadId, title, status, agentId, createdAt = 0, summary, workdir, worktree, machine } = thread;
  return {
    threadId,
    seq: null,
    title,
    state: threadStateOf(status),
    agentId: agentId ?? 'worker',
    handbacks: status === 'done' ? 1 : 0,
    createdAtMs: createdAt,
    summary: summary ?? null,
    ...(workdir && { workdir }),
    ...(worktree && { worktree }),
    ...(machine && { machine }),
  };
}

/** The plan names it, but the conversation has no such thread yet. */
function unknownThread(threadId: string): WorkItemThread {
  // Nothing but the id is known, so it serves as the title too.
  return workItemThread({ threadId, title: threadId, status: 'unknown' });
}

/**
 * 'done' becomes 'handed_back', three states pass through as they are, and the rest reads
 * 'unknown'.
 */
function threadStateOf(status: string): WorkItemThread['state'] {
  if (status === 'done') return 'handed_back';
  return status === 'running' || status === 'failed' || status === 'stopped' ? status : 'unknown';
}

/**
 * A card raised by the conversation itself has equal sessionId and wobbaId and gets a null
 * threadId; only a card from another session names a thread.
 */
function workItemCard(card: DecisionCard): WorkItemCard {
  const { id, version, kind, status, sessionId, wobbaId, later, parked, blocking, createdAtMs, facts } = card;
  return {
    cardId: id,
    version,
    kind: kind === 'unknown' ? null : kind,
    status,
    threadId: sessionId && sessionId !== wobbaId ? sessionId : null,
    open: true,
    later,
    parked,
    blocking,
    title: cardTitle(card),
    createdAtMs,
    attachments: facts.flatMap(({ value }) => workItemAttachments.parse(asJsonObject(value).attachments)),
  };
}

/** Agents can say in the facts of a card which step of the plan it is about. */
function namedTodoOf({ facts }: DecisionCard): string | undefined {
  // The first fact with a usable name decides. Names are trimmed as the plan's ids are, so ' b '
  // finds step 'b'; values that are not text are passed over.
  for (const { value } of facts) {
    const { todoId, todo_id } = asJsonObject(value);
    const named = todoId ?? todo_id;
    if (typeof named === 'string' && named.trim()) return named.trim();
  }
  return undefined;
}
