/**
 * The work items of a persona: its plan as the machine reports it, each item with the threads that work on it and the
 * decision cards raised for it.
 */
import { z } from 'zod';
import { lenient, listOf, numberOrNull, optionalNumber } from '@/utils/lenient';
import { shownFileName } from '../attachments/fileNames';

/** The capability of a daemon that keeps the work items of personas. */
export const WORK_ITEMS_CAPABILITY = 'wobba.work-items.v1';
/** The daemon also sends finished items and threads page by page. */
export const WORK_ITEMS_PAGING_CAPABILITY = 'wobba.work-items.v2';

export const WORK_ITEMS_DONE_PAGE = 20;
export const WORK_ITEMS_HISTORY_PAGE = 20;

export const WOBBA_WORK_ITEM_DISPLAYS = [
  'needs_you',
  'done',
  'running',
  'review',
  'failed',
  'stopped',
  'waiting_external',
  'in_progress',
  'todo',
] as const;

export type WobbaWorkItemDisplay = (typeof WOBBA_WORK_ITEM_DISPLAYS)[number];

const filled = z.string().min(1);
const filledOrNull = filled.nullable().catch(null);
const optionalFilled = lenient(filled);
const numberOrZero = z.number().catch(0);
const flag = z.boolean().catch(false);

const AttachmentSchema = z
  .object({ path: filled, name: optionalFilled, size: numberOrZero })
  .transform(({ path, name, size }) => ({ path, name: name ?? shownFileName(path), size }));

/** The files that a card or one of its facts brings along. */
export const workItemAttachments = listOf(AttachmentSchema);

const ThreadSchema = z
  .object({
    /** The id of its conversation. */
    threadId: filled,
    seq: numberOrNull,
    title: optionalFilled,
    state: z.enum(['running', 'handed_back', 'failed', 'stopped', 'closed', 'unknown']).catch('unknown'),
    agentId: filled.catch('worker'),
    /** How often it has handed its result back. */
    handbacks: numberOrZero,
    createdAtMs: numberOrZero,
    summary: filledOrNull,
    deadlineAtMs: optionalNumber,
    /** Its latest note on how it gets on. */
    lastMilestone: optionalFilled,
    lastMilestoneAtMs: optionalNumber,
    workdir: optionalFilled,
    worktree: optionalFilled,
    machine: optionalFilled,
    lastActivityAtMs: optionalNumber,
  })
  .transform((thread) => ({ ...thread, title: thread.title ?? thread.threadId }));

const CardSchema = z.object({
  cardId: filled,
  version: z.number().catch(1),
  kind: filledOrNull,
  status: filled.catch('pending'),
  /** The thread that raised it. */
  threadId: filledOrNull,
  /** It still waits for an answer. */
  open: flag,
  /** The user shelved it. */
  later: flag,
  parked: flag,
  /** The work can't go on without an answer. */
  blocking: flag,
  title: z.string().catch(''),
  createdAtMs: numberOrZero,
  attachments: workItemAttachments,
  answer: optionalFilled,
  answerChoiceIds: lenient(listOfTexts()),
  answeredAtMs: optionalNumber,
});

const ItemSchema = z
  .object({
    todoId: filled,
    wobbaId: filled,
    title: z.string().catch(''),
    todoStatus: z.enum(['pending', 'in_progress', 'completed']).catch('pending'),
    note: filledOrNull,
    waitingOn: z.enum(['user', 'external']).nullable().catch(null),
    waitingSinceMs: optionalNumber,
    /** What it asks of the user. */
    ask: optionalFilled,
    acceptance: z.enum(['none', 'awaiting_review', 'rework', 'accepted']).catch('none'),
    display: lenient(z.enum(WOBBA_WORK_ITEM_DISPLAYS)),
    threads: listOf(ThreadSchema),
    cards: listOf(CardSchema),
    /** Its place in the plan. */
    planIndex: numberOrZero,
    createdAtMs: numberOrZero,
    updatedAtMs: numberOrZero,
  })
  .transform((item) => {
    const openCardCount = item.cards.filter(({ open }) => open).length;
    const threadStates = item.threads.map(({ state }) => state);
    return {
      ...item,
      // The machine counts these too. What the app shows must agree with the rows that it could read.
      threadIds: item.threads.map(({ threadId }) => threadId),
      cardIds: item.cards.map(({ cardId }) => cardId),
      openCardCount,
      display: item.display ?? deriveWobbaWorkItemDisplay({ ...item, openCardCount, threadStates }),
    };
  });

const ResponseSchema = z
  .object({
    wobbaId: filled,
    mainThreadId: filledOrNull,
    /** A higher one is a newer state of the persona's work items. */
    revision: numberOrZero,
    items: listOf(ItemSchema),
    /** What belongs to no item. */
    unlinked: z
      .object({ threads: listOf(ThreadSchema), cards: listOf(CardSchema) })
      .catch({ threads: [], cards: [] }),
    doneTotal: optionalNumber,
    doneNextCursor: filledOrNull,
    /** Closed unlinked threads that the answer leaves out. */
    unlinkedClosedCount: numberOrZero,
  })
  .transform((response) => ({
    ...response,
    doneTotal: response.doneTotal ?? headDoneCount(response),
  }));

const PageSchema = z.object({
  wobbaId: filled,
  revision: numberOrZero,
  section: z.enum(['done', 'history']),
  /** The rows of a "done" page. */
  items: listOf(ItemSchema),
  /** The rows of a "history" page. */
  threads: listOf(ThreadSchema),
  nextCursor: filledOrNull,
  total: numberOrZero,
});

const UpdateSchema = z.object({ wobbaId: filled, revision: z.number(), todoIds: listOf(filled) });

export type WorkItemAttachment = z.output<typeof AttachmentSchema>;
export type WorkItemThread = z.output<typeof ThreadSchema>;
export type WorkItemCard = z.output<typeof CardSchema>;
export type WobbaWorkItem = z.output<typeof ItemSchema>;
export type WobbaWorkItemsResponse = z.output<typeof ResponseSchema>;
export type WorkItemsPage = z.output<typeof PageSchema>;
export type WorkItemsSection = WorkItemsPage['section'];
export type WorkItemUpdated = z.output<typeof UpdateSchema>;

/** Null for what no item, thread or persona can be made of; a part that can't be read costs itself alone. */
export const parseWobbaWorkItems = parserOf(ResponseSchema);
export const parseWobbaWorkItem = parserOf(ItemSchema);
export const parseWobbaWorkItemsPage = parserOf(PageSchema);
export const parseWobbaWorkItemUpdated = parserOf(UpdateSchema);

/** Of several threads all can show that an item is at work, and only the last that it has failed. */
export function deriveWobbaWorkItemDisplay({
  todoStatus,
  acceptance,
  waitingOn,
  openCardCount,
  threadStates,
}: {
  todoStatus: string;
  acceptance: string;
  waitingOn: string | null;
  openCardCount: number;
  threadStates: readonly WorkItemThread['state'][];
}): WobbaWorkItemDisplay {
  const last = threadStates.at(-1);
  if (todoStatus === 'completed') return 'done';
  if (openCardCount > 0 || waitingOn === 'user') return 'needs_you';
  if (threadStates.includes('running')) return 'running';
  if (acceptance === 'awaiting_review') return 'review';
  if (last === 'failed' || last === 'stopped') return last;
  if (waitingOn === 'external') return 'waiting_external';
  return todoStatus === 'in_progress' ? 'in_progress' : 'todo';
}

export function headDoneCount({ items }: { items: readonly { todoStatus: string }[] }): number {
  return items.filter(({ todoStatus }) => todoStatus === 'completed').length;
}

function listOfTexts() {
  return z.array(z.unknown()).transform((rows) => rows.filter((row) => typeof row === 'string'));
}

function parserOf<Schema extends z.ZodType>(schema: Schema) {
  return (value: unknown): z.output<Schema> | null => schema.safeParse(value).data ?? null;
}
