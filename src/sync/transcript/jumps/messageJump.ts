/** The pending jumps to a message of a conversation: at most one for each session. */
import { type Clock, elapsedSince, systemClock } from '@/utils/clock';
import { createListeners } from '@/utils/listeners';
import { indexOfMessage } from './replyJump';

export const MESSAGE_JUMP_ANCHOR_ATTEMPTS = 3;
/** Multiplied by the number of the failed attempt. */
export const MESSAGE_JUMP_ANCHOR_RETRY_MS = 250;
/** How long after it was requested a jump keeps the newest page from replacing the rows around the message. */
export const MESSAGE_JUMP_HOLD_MS = 20_000;
export const MESSAGE_JUMP_MAX_OLDER_PAGES = 20;

/** Stays the same object while it is pending; another jump to the same message is another object. */
export type MessageJump = {
  readonly sessionId: string;
  readonly messageId: string;
  /** What a search has found in the message. */
  readonly words?: string;
};

const pending = new Map<string, { jump: MessageJump; filedAt: number }>();
const subscribers = createListeners('message jump');
const settleListeners = createListeners<[sessionId: string]>('settled jump');

export function requestMessageJump(
  sessionId: string,
  messageId: string,
  now = Date.now(),
  words?: string,
): void {
  if (!sessionId || !messageId) return;
  pending.set(sessionId, { jump: { sessionId, messageId, words }, filedAt: now });
  subscribers.emit();
}

export function cancelMessageJump(sessionId: string): void {
  if (!pending.delete(sessionId)) return;
  subscribers.emit();
  settleListeners.emit(sessionId);
}

/** Ends a jump whose message was found or given up. Does nothing if another jump has replaced it. */
export function consumeMessageJump(jump: MessageJump): void {
  if (peekMessageJump(jump.sessionId) === jump) cancelMessageJump(jump.sessionId);
}

export function peekMessageJump(sessionId: string): MessageJump | null {
  return pending.get(sessionId)?.jump ?? null;
}

/** Lets the newest page be loaded, although the jump stays pending. */
export function releaseMessageJumpHold(sessionId: string): void {
  const entry = pending.get(sessionId);
  if (entry) entry.filedAt = Number.NEGATIVE_INFINITY;
}

export function messageJumpHoldsTail(sessionId: string, now = Date.now()): boolean {
  const entry = pending.get(sessionId);
  return entry !== undefined && elapsedSince(entry.filedAt, now) < MESSAGE_JUMP_HOLD_MS;
}

/** The listener is called whenever the pending jumps change. */
export function subscribeMessageJumps(listener: () => void): () => void {
  return subscribers.subscribe(listener);
}

/** The listener is called when a session has no jump any more. */
export function onMessageJumpSettled(listener: (sessionId: string) => void): () => void {
  return settleListeners.subscribe(listener);
}

/** Loads the rows around a message, with retries. Resolves to false if that failed or is no longer wanted. */
export async function attemptAnchoredLoad(
  load: () => Promise<boolean>,
  isWanted: () => boolean,
  clock: Clock = systemClock,
): Promise<boolean> {
  for (let attempt = 1; isWanted(); attempt++) {
    // The loader of the page logs why it failed.
    if (await load().catch(() => false)) return true;
    if (attempt === MESSAGE_JUMP_ANCHOR_ATTEMPTS) break;
    await new Promise<void>((resolve) => clock.after(MESSAGE_JUMP_ANCHOR_RETRY_MS * attempt, resolve));
  }
  return false;
}

export type JumpStep = { kind: 'wait' | 'loadOlder' | 'notFound' } | { kind: 'scroll'; index: number };

export function nextJumpStep({
  rows,
  messageId,
  hasOlder,
  isLoadingOlder,
  pagesLoaded,
  isCachePlaceholder,
  isLoaded,
}: {
  rows: Parameters<typeof indexOfMessage>[0];
  messageId: string;
  hasOlder: boolean;
  isLoadingOlder: boolean;
  /** Older pages loaded for this jump. */
  pagesLoaded: number;
  isCachePlaceholder: boolean;
  isLoaded: boolean;
}): JumpStep {
  if (isCachePlaceholder || !isLoaded) return { kind: 'wait' };
  const index = indexOfMessage(rows, messageId);
  if (index >= 0) return { kind: 'scroll', index };
  if (isLoadingOlder) return { kind: 'wait' };
  return { kind: hasOlder && pagesLoaded < MESSAGE_JUMP_MAX_OLDER_PAGES ? 'loadOlder' : 'notFound' };
}
