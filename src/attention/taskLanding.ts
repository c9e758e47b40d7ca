/**
 * Lands the card of a tapped notification in the detail panel of its conversation. Whoever opens the notification
 * can't know whether a page that has such a panel will be there in a moment. So it leaves a request, which a
 * conversation's page claims and its panel lands. When either takes too long, the request's fallback runs instead.
 */
import { create } from 'zustand';
import type { PushOpenDecision } from '@/sync/personas/pushOpen';
import { createListeners } from '@/utils/listeners';
import { withCount } from '@/utils/mapEntries';

/** How long a request waits for a page. */
export const TASK_LANDING_CLAIM_MS = 1500;
/** How long the panel of a page that has claimed it may take. */
export const TASK_LANDING_LAND_MS = 4000;

export type TaskLandingTarget = {
  /** Any of these conversations may show it. */
  sessionIds: readonly string[];
  machineId?: string;
  cardId: string;
};

export type TaskLandingRequest = TaskLandingTarget & { id: number; atMs: number };

type Outcome = 'landed' | 'superseded' | 'fallback';

type TaskLandingEvent = { kind: 'requested' | 'claimed' | Outcome; id: number; cardId: string };

type TaskLandingState = {
  /** Unclaimed requests, oldest first. */
  queue: readonly TaskLandingRequest[];
  /** How many pages show each conversation and could land a card. */
  hosts: ReadonlyMap<string, number>;
  /** Takes the oldest request that one of these conversations can show. */
  claim(sessionIds: readonly string[]): TaskLandingRequest | null;
  /** False when it is too late. */
  landed(id: number): boolean;
};

type PendingLanding = { cardId: string; fallback: () => void; timer: ReturnType<typeof setTimeout> };

/** Every landing from its request until it has one of the three outcomes. */
const pending = new Map<number, PendingLanding>();
const listeners = createListeners<[TaskLandingEvent]>('task landing');
let lastId = 0;

/** Returns the function that removes the listener. */
export const onTaskLandingEvent = listeners.subscribe;

export const useTaskLandingStore = create<TaskLandingState>()((set, get) => ({
  queue: [],
  hosts: new Map(),
  claim: (sessionIds) => {
    const request = get().queue.find((queued) => queued.sessionIds.some((id) => sessionIds.includes(id)));
    const landing = request && pending.get(request.id);
    if (!landing) return null;
    set({ queue: get().queue.filter((queued) => queued !== request) });
    clearTimeout(landing.timer);
    landing.timer = setTimeout(() => settle(request.id, 'fallback'), TASK_LANDING_LAND_MS);
    listeners.emit({ kind: 'claimed', id: request.id, cardId: request.cardId });
    return request;
  },
  landed: (id) => settle(id, 'landed'),
}));

/** Null when nothing could show the card, so that the fallback ran at once. */
export function requestTaskLanding(
  target: TaskLandingTarget,
  fallback: () => void,
  { targetHasDrawer, claimMs = TASK_LANDING_CLAIM_MS }: { targetHasDrawer?: boolean; claimMs?: number } = {},
): TaskLandingRequest | null {
  if (targetHasDrawer === false && !hasTaskLandingHost(target.sessionIds)) {
    fallback();
    return null;
  }
  const request = { ...target, id: ++lastId, atMs: Date.now() };
  const { id, cardId } = request;
  const timer = setTimeout(() => {
    useTaskLandingStore.setState(({ queue }) => ({ queue: queue.filter((queued) => queued.id !== id) }));
    settle(id, 'fallback');
  }, claimMs);
  pending.set(id, { cardId, fallback, timer });
  listeners.emit({ kind: 'requested', id, cardId });
  useTaskLandingStore.setState(({ queue }) => ({ queue: [...queue, request] }));
  return request;
}

/** Claims all that these conversations can show and keeps the newest; `currentId` is what the page had claimed before. */
export function claimForHost(
  sessionIds: readonly string[],
  currentId: number | null,
): TaskLandingRequest | null {
  const { claim } = useTaskLandingStore.getState();
  let kept: TaskLandingRequest | null = null;
  let replaced = currentId;
  for (let next = claim(sessionIds); next; next = claim(sessionIds)) {
    if (replaced !== null) settle(replaced, 'superseded');
    kept = next;
    replaced = next.id;
  }
  return kept;
}

/** Returns the function that takes the host away. */
export function registerTaskLandingHost(sessionId: string): () => void {
  countHosts(sessionId, 1);
  let isRegistered = true;
  return () => {
    if (isRegistered) countHosts(sessionId, -1);
    isRegistered = false;
  };
}

export function hasTaskLandingHost(sessionIds: readonly string[]): boolean {
  const { hosts } = useTaskLandingStore.getState();
  return sessionIds.some((id) => hosts.has(id));
}

/** Whether the screen that a notification opens can show a detail panel. */
export function landingTargetHasDrawer(decision: PushOpenDecision, workItemsSupported: boolean): boolean {
  if (decision.kind === 'wobba-home') return workItemsSupported;
  return decision.kind === 'session' || (decision.kind === 'wobba-thread' && !decision.inPlace);
}

/** Every landing ends here, once. Listeners are notified before the fallback opens another screen. */
function settle(id: number, outcome: Outcome): boolean {
  const landing = pending.get(id);
  if (!landing) return false;
  pending.delete(id);
  clearTimeout(landing.timer);
  listeners.emit({ kind: outcome, id, cardId: landing.cardId });
  if (outcome === 'fallback') landing.fallback();
  return true;
}

function countHosts(sessionId: string, change: 1 | -1): void {
  useTaskLandingStore.setState(({ hosts }) => ({ hosts: withCount(hosts, sessionId, change) }));
}
