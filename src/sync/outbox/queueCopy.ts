/**
 * What waits in a machine's queue, kept on the device: after a restart of the app it would otherwise not show before the
 * machine is back.
 */
import { toOutboxMessages } from '../ops/messageQueue';
import { loadQueuedMessages, saveQueuedMessages } from '../settings/persistence';
import { keptPart, type OutboxMessage } from '../submissions/outboxMessage';
import type { Submission } from '../submissions/submissions';

export function loadQueueCopy(sessionId: string): OutboxMessage[] {
  return toOutboxMessages({ messages: loadQueuedMessages(sessionId) });
}

export function saveQueueCopy(sessionId: string, submissions: readonly Submission[]): void {
  saveQueuedMessages(sessionId, waitingThere(submissions).map(keptPart));
}

/** Saves the copy if a change of the submissions concerns it. */
export function keepQueueCopy(
  sessionId: string,
  submissions: readonly Submission[],
  before: readonly Submission[] = [],
): void {
  const waiting = waitingThere(submissions);
  const waitingBefore = waitingThere(before);
  const isSame =
    waiting.length === waitingBefore.length && waiting.every((message, at) => message === waitingBefore[at]);
  if (!isSame) saveQueueCopy(sessionId, submissions);
}

function waitingThere(submissions: readonly Submission[]): OutboxMessage[] {
  return submissions.flatMap(({ state, inHostQueue, payload }) =>
    state === 'queued' && (inHostQueue === 'listed' || inHostQueue === 'remembered') ? payload : [],
  );
}
