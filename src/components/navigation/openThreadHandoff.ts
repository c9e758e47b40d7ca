/**
 * When a persona's home mounts, it closes a thread that was left open. This marks a thread that was opened
 * for the new home and must stay.
 */
import type { OpenThreadRef } from '@/sync/personas/wobbaRecords';
import { elapsedSince } from '@/utils/clock';

export const OPEN_THREAD_HANDOFF_TTL_MS = 5_000;

let handoff: (OpenThreadRef & { at: number }) | null = null;

export function markOpenThreadHandoff(thread: OpenThreadRef | null, at = Date.now()): void {
  handoff = thread && { ...thread, at };
}

/** Whether this thread was marked a moment ago. The mark can be read only once. */
export function consumeOpenThreadHandoff(thread: OpenThreadRef | null, now = Date.now()): boolean {
  const marked = handoff;
  handoff = null;
  if (!marked || !thread || elapsedSince(marked.at, now) > OPEN_THREAD_HANDOFF_TTL_MS) return false;
  return marked.wobbaId === thread.wobbaId && marked.threadId === thread.threadId;
}
