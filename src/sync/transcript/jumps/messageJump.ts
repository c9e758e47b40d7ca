/** The jumps to one message of a conversation that are still to be carried out: at most one for each session. */
import { type Clock, systemClock } from '@/utils/clock';
import { createListeners } from '@/utils/listeners';
import { indexOfMessage } from './replyJump';

export const MESSAGE_JUMP_ANCHOR_ATTEMPTS = 3;
/** Times the number of the attempt that failed. */
export const MESSAGE_JUMP_ANCHOR_RETRY_MS = 250;
/** How long after its filing a jump keeps the newest page from taking the place of the rows around the message. */
export const MESSAGE_JUMP_HOLD_MS = 20_000;
export const MESSAGE_JUMP_MAX_OLDER_PAGES = 20;

/** Stays the same object while it is pending; another jump to the same message is another object. */
export type MessageJump = { readonly sessionId: string; readonly messageId: string };

const pending = new Map<string, { jump: MessageJump; filedAt: number }>();
const subscribers = createListeners('message jump');
const settleListeners = createListeners<[sessionId: string]>('settled jump');

export function requestMessageJump(sessionId: string, messageId: string, now = Date.now()): void {
  if (!sessionId || !messageId) return;
  pending.set(sessionId, { jump: { sessionId, messageId }, filedAt: now });
  subscribers.emit();
}

export function cancelMessageJump(sessionId: string): void {
  if (!pending.delete(sessionId)) return;
  subscribers.emit();
  settleListeners.emit(sessionId);
}

/** The message was found or given up. A jump that another one has replaced leaves that one alone. */
export function consumeMessageJump(jump: MessageJump): void {
  if (peekMessageJump(jump.sessionId) === jump) cancelMessageJump(jump.sessionId);
}

export function peekMessageJump(sessionId: string): MessageJump | null {
  return pending.get(sessionId)?.jump ?? null;
}

/** The jump stays pending, but the newest page may be loaded. */
export function releaseMessageJumpHold(sessionId: string): void {
  const held = pending.get(sessionId);
  if (held) held.filedAt = Number.NEGATIVE_INFINITY;
}

export function messageJumpHoldsTail(sessionId: string, now = Date.now()): boolean {
  const held = pending.get(sessionId);
  return held !== undefined && now - held.filedAt < MESSAGE_JUMP_HOLD_MS;
}

/** Tells whenever the pending jumps change. */
export function subscribeMessageJumps(listener: () => void): () => void {
  return subscribers.subscribe(listener);
}

/** Tells when a session has no jump any more. */
export function onMessageJumpSettled(listener: (sessionId: string) => void): () => void {
  return settleListeners.subscribe(listener);
}

/** Loads the rows around a message, more than once if need be. False when that failed or is no longer wanted. */
export async function attemptAnchoredLoad(
  load: () => Promise<boolean>,
  isWanted: () => boolean,
  clock: Clock = systemClock,
): Promise<boolean> {
  for (let attempt = 1; isWanted(); attempt++) {
    // Whoever loads the page writes down why it failed.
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
