/** What one work item waits for, and until when. */
import {
  deriveWobbaWorkItemDisplay,
  type WobbaWorkItem,
  type WobbaWorkItemDisplay,
  type WorkItemCard,
} from './workItemRecords';

/** `ms` is how long ago it fell due, or how long is left. */
export type WorkItemDeadline = { kind: 'overdue' | 'left'; ms: number; atMs: number };

/** The stored display may still ask for the user when nothing does any more. */
export function effectiveDisplay(item: WobbaWorkItem): WobbaWorkItemDisplay {
  if (item.todoStatus === 'completed') return 'done';
  if (waitsOnUser(item)) return 'needs_you';
  if (item.display !== 'needs_you') return item.display;
  const threadStates = item.threads.map(({ state }) => state);
  return deriveWobbaWorkItemDisplay({ ...item, openCardCount: 0, threadStates });
}

export function waitsOnUser({ todoStatus, waitingOn, cards }: WobbaWorkItem): boolean {
  return todoStatus !== 'completed' && (waitingOn === 'user' || cards.some(({ open }) => open));
}

export function liveThreads({ threads }: WobbaWorkItem) {
  return threads.filter(({ state }) => state === 'running' || state === 'unknown');
}

export function tightestDeadline(item: WobbaWorkItem, nowMs: number): WorkItemDeadline | null {
  const times = liveThreads(item).flatMap(({ deadlineAtMs }) => deadlineAtMs ?? []);
  if (times.length === 0) return null;
  const atMs = Math.min(...times);
  return nowMs >= atMs
    ? { kind: 'overdue', ms: nowMs - atMs, atMs }
    : { kind: 'left', ms: atMs - nowMs, atMs };
}

/** Since when the oldest open card has waited. */
export function waitingSince(cards: readonly WorkItemCard[]): number | null {
  const times = cards.filter(({ open, createdAtMs }) => open && createdAtMs > 0);
  return times.length > 0 ? Math.min(...times.map(({ createdAtMs }) => createdAtMs)) : null;
}

/** The lower, the sooner the user should answer. */
export function blockingRank(cards: readonly WorkItemCard[]): number {
  const open = cards.filter((card) => card.open);
  if (open.some(({ blocking }) => blocking)) return 0;
  return open.length > 0 ? 1 : 2;
}
