/** A persona's work items as its progress shows them: in groups, and with what the user should answer first. */
import type {
  WobbaWorkItem,
  WobbaWorkItemDisplay,
  WobbaWorkItemsResponse,
  WorkItemCard,
  WorkItemThread,
} from './workItemRecords';
import {
  blockingRank,
  effectiveDisplay,
  liveThreads,
  tightestDeadline,
  type WorkItemDeadline,
  waitingSince,
} from './workItemState';

/** "parked" has its place, but no item is put there. */
export const PROGRESS_GROUP_ORDER = ['needs_you', 'review', 'active', 'scheduled', 'parked', 'done'] as const;

export type ProgressGroupId = (typeof PROGRESS_GROUP_ORDER)[number];

/** Active rows that show before the user asks for more. */
export const ACTIVE_VISIBLE = 6;
/** Stands for the block of open cards that belong to no item. */
export const UNLINKED_FOCUS = '__unlinked__';

const THREAD_DOTS_MAX = 6;

export type ProgressItem = {
  item: WobbaWorkItem;
  display: WobbaWorkItemDisplay;
  group: ProgressGroupId;
  openCards: readonly WorkItemCard[];
};

export type OrphanCard = { card: WorkItemCard; thread: WorkItemThread | null };

export type NextUp =
  | { kind: 'item'; todoId: string; card: WorkItemCard | null; waitingSinceMs: number | null }
  | ({ kind: 'orphan'; waitingSinceMs: number | null } & OrphanCard);

export type ProgressModel = {
  wobbaId: string;
  revision: number;
  /** The groups that have items, in order. */
  groups: readonly { id: ProgressGroupId; items: readonly ProgressItem[] }[];
  unlinked: {
    threads: readonly WorkItemThread[];
    cards: readonly WorkItemCard[];
    openCards: readonly WorkItemCard[];
    closedCount: number;
  };
  /** The open cards that belong to no item. */
  orphanCards: readonly OrphanCard[];
  waitingCount: number;
  nextUp: NextUp | null;
};

/** What a row shows beside its title. */
export type ItemMeta = {
  openCardCount: number;
  threadDots: readonly WorkItemThread['state'][];
  threadCount: number;
  runningCount: number;
  deadline: Pick<WorkItemDeadline, 'kind' | 'ms'> | null;
  rework: boolean;
  waitedMs: number | null;
};

export function progressGroupOf(display: WobbaWorkItemDisplay): ProgressGroupId {
  switch (display) {
    case 'needs_you':
    case 'done':
      return display;
    case 'review':
    case 'failed':
    case 'stopped':
      return 'review';
    case 'running':
    case 'in_progress':
      return 'active';
    case 'todo':
    case 'waiting_external':
      return 'scheduled';
  }
}

export function sortGroup(
  group: ProgressGroupId,
  items: readonly ProgressItem[],
  nowMs: number,
): ProgressItem[] {
  const keyed = items.map((entry) => ({ entry, keys: sortKeys(group, entry, nowMs) }));
  return keyed.sort((a, b) => compareKeys(a.keys, b.keys)).map(({ entry }) => entry);
}

export function buildProgressModel(data: WobbaWorkItemsResponse, nowMs = Date.now()): ProgressModel {
  const byGroup = new Map<ProgressGroupId, ProgressItem[]>();
  for (const item of data.items) {
    const display = effectiveDisplay(item);
    const group = progressGroupOf(display);
    const openCards = display === 'done' ? [] : item.cards.filter(({ open }) => open);
    const items = byGroup.get(group) ?? [];
    items.push({ item, display, group, openCards });
    byGroup.set(group, items);
  }
  const groups = PROGRESS_GROUP_ORDER.flatMap((id) => {
    const items = byGroup.get(id);
    return items ? { id, items: sortGroup(id, items, nowMs) } : [];
  });

  const { threads, cards } = data.unlinked;
  const openCards = cards.filter(({ open }) => open);
  const threadsById = new Map(
    [...data.items.flatMap((item) => item.threads), ...threads].map((thread) => [thread.threadId, thread]),
  );
  const orphanCards = openCards.map((card) => ({
    card,
    thread: threadsById.get(card.threadId ?? '') ?? null,
  }));
  const needsYou = groups.find(({ id }) => id === 'needs_you')?.items ?? [];
  return {
    wobbaId: data.wobbaId,
    revision: data.revision,
    groups,
    unlinked: { threads, cards, openCards, closedCount: data.unlinkedClosedCount },
    orphanCards,
    waitingCount: needsYou.length + openCards.length,
    nextUp: nextUpOf(needsYou[0], orphanCards),
  };
}

export function itemMeta({ item, display, group, openCards }: ProgressItem, nowMs: number): ItemMeta {
  const isDone = display === 'done';
  const deadline = isDone ? null : tightestDeadline(item, nowMs);
  const since = group === 'needs_you' ? waitingSince(openCards) : null;
  return {
    openCardCount: openCards.length,
    threadDots: item.threads.slice(-THREAD_DOTS_MAX).map(({ state }) => state),
    threadCount: item.threads.length,
    runningCount: item.threads.filter(({ state }) => state === 'running').length,
    deadline: deadline && { kind: deadline.kind, ms: deadline.ms },
    rework: !isDone && item.acceptance === 'rework',
    waitedMs: since === null ? null : Math.max(0, nowMs - since),
  };
}

/** The todo id of the row to scroll to, or `UNLINKED_FOCUS`. */
export function progressFocusTarget(
  { groups, nextUp, unlinked }: ProgressModel,
  focus: string | null,
): string | null {
  if (!focus) return null;
  if (focus === 'waiting') {
    if (nextUp?.kind === 'item') return nextUp.todoId;
    return nextUp || unlinked.openCards.length > 0 ? UNLINKED_FOCUS : null;
  }
  const active = groups.find(({ id }) => id === 'active')?.items ?? [];
  const first = active.find(({ display }) => display === 'running') ?? active[0];
  return first?.item.todoId ?? null;
}

export function workItemTitleForCard(data: WobbaWorkItemsResponse | null, cardId: string): string | null {
  return data?.items.find(({ cardIds }) => cardIds.includes(cardId))?.title ?? null;
}

/** Lists of numbers: the first that differs decides, and the lower comes first. Equal ones keep their order. */
function sortKeys(
  group: ProgressGroupId,
  { item, display, openCards }: ProgressItem,
  nowMs: number,
): number[] {
  switch (group) {
    case 'needs_you':
      return [blockingRank(openCards), waitingSince(openCards) ?? Number.POSITIVE_INFINITY, item.planIndex];
    case 'review':
      return [['failed', 'stopped', 'review'].indexOf(display), item.planIndex];
    case 'active': {
      const deadline = tightestDeadline(item, nowMs);
      if (deadline) return [deadline.kind === 'overdue' ? 0 : 1, deadline.atMs, item.planIndex];
      return [liveThreads(item).length > 0 ? 2 : 3, 0, item.planIndex];
    }
    case 'done':
      return [-item.updatedAtMs];
    case 'scheduled':
    case 'parked':
      return [item.planIndex];
  }
}

function compareKeys(a: readonly number[], b: readonly number[]): number {
  const index = a.findIndex((key, position) => key !== b[position]);
  return index < 0 ? 0 : (a[index] ?? 0) < (b[index] ?? 0) ? -1 : 1;
}

function nextUpOf(item: ProgressItem | undefined, orphans: readonly OrphanCard[]): NextUp | null {
  const [orphan] = byUrgency(orphans, ({ card }) => [
    blockingRank([card]),
    waitingSince([card]) ?? Number.POSITIVE_INFINITY,
  ]);
  if (orphan && !(item && blockingRank(item.openCards) < blockingRank([orphan.card]))) {
    return { kind: 'orphan', ...orphan, waitingSinceMs: waitingSince([orphan.card]) };
  }
  if (!item) return null;
  const [card = null] = byUrgency(item.openCards, (open) => [open.blocking ? 0 : 1, open.createdAtMs]);
  return { kind: 'item', todoId: item.item.todoId, card, waitingSinceMs: waitingSince(item.openCards) };
}

function byUrgency<T>(rows: readonly T[], keysOf: (row: T) => number[]): T[] {
  return [...rows].sort((a, b) => compareKeys(keysOf(a), keysOf(b)));
}
