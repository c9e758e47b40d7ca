/** The threads and cards of one task in the order of its page, and the way from a card to its task. */
import {
  cardActivityAt,
  cardTaskId,
  itemTaskId,
  type TaskRow,
  threadActivityAt,
  threadTaskId,
} from './taskList';
import type { WobbaWorkItemsResponse, WorkItemCard, WorkItemThread } from './workItemRecords';

/**
 * One row of the page. `kind` tells the two shapes apart, and `atMs` is the time of latest
 * activity by which rows are sorted.
 */
export type TaskDetailRow =
  | {
      kind: 'thread';
      key: string;
      thread: WorkItemThread;
      /** A later thread has taken its place. */
      previous: boolean;
      atMs: number;
    }
  | {
      kind: 'card';
      key: string;
      card: WorkItemCard;
      open: boolean;
      /** The thread whose result this answer sent back. */
      reworkOf: string | null;
      atMs: number;
    };

export type TaskPageEntry = { kind: 'detail'; taskId: string };

const REWORK_CHOICES: ReadonlySet<string> = new Set(['rework', 'redo', 'reject']);

/** Open cards first, then what has happened, the latest first. */
export function buildTaskDetail(task: Pick<TaskRow, 'threads' | 'cards'>): TaskDetailRow[] {
  // Oldest first, on a copy because the task's own list is read-only. A thread without a `seq`
  // counts as 0, and equal numbers fall back to the time of creation.
  const threads = [...task.threads].sort(
    (a, b) => (a.seq ?? 0) - (b.seq ?? 0) || a.createdAtMs - b.createdAtMs,
  );
  const rework = task.cards.filter(isReworkCard);
  // May hold null for cards that name no thread; that matches no thread below.
  const sentBack = new Set(rework.map(({ threadId }) => threadId));
  // A thread is previous only if another follows it, and if its result was sent back or a later
  // thread bears the same title. With two threads called 'Draw', the first is previous and the
  // second is not.
  const previous = threads.filter(({ title, threadId }, index) => {
    const later = threads.slice(index + 1);
    return later.length > 0 && (sentBack.has(threadId) || later.some((thread) => thread.title === title));
  });

  const attached = new Map<string, WorkItemCard[]>();
  for (const card of rework) {
    // Without a previous thread there is nothing to hang the card on, and it stays in the timeline
    // as a row of its own.
    const thread = threadSentBack(card, previous);
    if (thread) attached.set(thread.threadId, [...(attached.get(thread.threadId) ?? []), card]);
  }
  // Holds the card objects themselves, so that the timeline can leave out those shown under a
  // thread.
  const attachedCards = new Set([...attached.values()].flat());

  // `filter` gives a new array, so this sort leaves the task's cards in their order.
  const openCards = task.cards.filter(({ open }) => open).sort((a, b) => b.createdAtMs - a.createdAtMs);
  // Sorted before the sent-back cards are put in, so these follow their thread whatever their own
  // time. A thread from time 10 keeps an answer from time 20 right below it, though latest-first
  // order alone would put the answer above.
  const timeline: TaskDetailRow[] = [
    ...threads.map((thread) => threadRow(thread, previous.includes(thread))),
    ...task.cards.filter((card) => !card.open && !attachedCards.has(card)).map((card) => cardRow(card)),
  ];
  return [
    ...openCards.map((card) => cardRow(card)),
    ...timeline.sort(latestFirst).flatMap((row) => {
      if (row.kind === 'card') return [row];
      const { threadId } = row.thread;
      const cards = (attached.get(threadId) ?? []).map((card) => cardRow(card, threadId));
      return [row, ...cards.sort(latestFirst)];
    }),
  ];
}

/**
 * Follows the grouping of the task list: an item that holds the card comes first, then the
 * unlinked thread that raised it, and last the card as a task of its own. It gives null without
 * data, without an id, or for a card found nowhere.
 */
export function taskIdForCard(
  data: WobbaWorkItemsResponse | null | undefined,
  cardId: string | null | undefined,
): string | null {
  if (!data || !cardId) return null;
  const item = data.items.find(({ cardIds }) => cardIds.includes(cardId));
  if (item) return itemTaskId(item.todoId);
  const card = data.unlinked.cards.find((unlinked) => unlinked.cardId === cardId);
  if (!card) return null;
  // Only unlinked threads are searched. A loose card whose thread belongs to an item therefore
  // leads to its own page.
  const thread = data.unlinked.threads.find(({ threadId }) => threadId === card.threadId);
  return thread ? threadTaskId(thread.threadId) : cardTaskId(cardId);
}

/** The pages that show a card; null when no task holds it. */
export function landingStack(
  data: WobbaWorkItemsResponse | null | undefined,
  cardId: string | null | undefined,
): TaskPageEntry[] | null {
  const taskId = taskIdForCard(data, cardId);
  return taskId ? [{ kind: 'detail', taskId }] : null;
}

export function raisingThread(
  task: Pick<TaskRow, 'threads'> | null | undefined,
  { threadId }: Pick<WorkItemCard, 'threadId'>,
): WorkItemThread | null {
  // `||` turns a missing thread id, a missing task and a failed search alike into null.
  return (threadId && task?.threads.find((thread) => thread.threadId === threadId)) || null;
}

export function answeredCardLine({ title, answer }: WorkItemCard): string {
  return answer ? `${title} → ${answer}` : title;
}

/**
 * An open card never counts, whatever choices it carries, and a card without choices counts as
 * having none.
 */
export function isReworkCard({ open, answerChoiceIds = [] }: WorkItemCard): boolean {
  return !open && answerChoiceIds.some((choice) => REWORK_CHOICES.has(choice));
}

/** The thread that the card names, else the one that had last begun when it was answered. */
function threadSentBack(card: WorkItemCard, previous: readonly WorkItemThread[]): WorkItemThread | undefined {
  // With previous threads begun at 10 and 30 and an answer at 20, a card that names neither goes
  // to the first. If all began after the answer, the last of them takes it, so the result is
  // undefined only for an empty list.
  const answeredAtMs = card.answeredAtMs ?? card.createdAtMs;
  return (
    previous.find(({ threadId }) => threadId === card.threadId) ??
    previous.findLast(({ createdAtMs }) => createdAtMs <= answeredAtMs) ??
    previous.at(-1)
  );
}

function threadRow(thread: WorkItemThread, previous: boolean): TaskDetailRow {
  return { kind: 'thread', key: `t:${thread.threadId}`, thread, previous, atMs: threadActivityAt(thread) };
}

/**
 * Callers wrap this in an arrow function: handed straight to `map`, it would take the index for
 * `reworkOf`.
 */
function cardRow(card: WorkItemCard, reworkOf: string | null = null): TaskDetailRow {
  return {
    kind: 'card',
    key: `c:${card.cardId}`,
    card,
    open: card.open,
    reworkOf,
    atMs: cardActivityAt(card),
  };
}

function latestFirst(a: TaskDetailRow, b: TaskDetailRow): number {
  return b.atMs - a.atMs;
}
