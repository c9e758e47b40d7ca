/** A persona's home clears the open thread when it mounts, as left over. This tells it that one was opened for it. */
import type { OpenThreadRef } from '@/sync/personas/wobbaRecords';

export const OPEN_THREAD_HANDOFF_TTL_MS = 5_000;

let handoff: (OpenThreadRef & { at: number }) | null = null;

export function markOpenThreadHandoff(thread: OpenThreadRef | null, at = Date.now()): void {
  handoff = thread && { ...thread, at };
}

/** Whether this thread was handed over a moment ago. It can be asked once. */
export function consumeOpenThreadHandoff(thread: OpenThreadRef | null, now = Date.now()): boolean {
  const marked = handoff;
  handoff = null;
  if (!marked || !thread || now - marked.at > OPEN_THREAD_HANDOFF_TTL_MS) return false;
  return marked.wobbaId === thread.wobbaId && marked.threadId === thread.threadId;
}
