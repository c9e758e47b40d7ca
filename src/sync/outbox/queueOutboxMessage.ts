import { createKeyQueue } from '@/utils/keyQueue';
import { sessionQueueMessage } from '../ops/messageQueue';
import { machineReconnectSession } from '../ops/sessionLifecycle';
import { resolveSessionRuntimeState } from '../session/runtimeState';
import { storage } from '../store/storage';
import type { OutboxMessage } from '../submissions/outboxMessage';
import { sync } from '../sync';
import { permanentValidationReason } from './permanentValidation';

const callsBySession = createKeyQueue();

/**
 * Hands a message to its session's machine, which gives it to the agent at once or when that is free. It shows from the
 * first moment, as a bubble or as queued. When this fails, the message stays as a bubble that says so.
 */
export async function queueOutboxMessage(sessionId: string, message: OutboxMessage): Promise<void> {
  const session = storage.getState().sessions.get(sessionId);
  const machineId = session?.metadata?.machineId;
  const isBusy = !!session && resolveSessionRuntimeState(session).isBusy;
  sync.addLocalSubmission(sessionId, message, isBusy ? 'queued' : 'sending');

  const { dispatched } = await handOver(sessionId, machineId, message).catch((error: unknown) => {
    sync.markSubmissionSending(sessionId, message.id);
    sync.markOptimisticUserMessageFailed(
      sessionId,
      message.id,
      permanentValidationReason(error) ?? undefined,
    );
    // The machine may have queued the message and only its answer got lost.
    sync.invalidatePendingQueue(sessionId);
    throw error;
  });

  if (dispatched) {
    sync.markSubmissionSending(sessionId, message.id);
    sync.noteSubmissionAccepted(sessionId, message.id);
    sync.reloadSessionMessages(sessionId);
  } else {
    sync.rollbackSubmissionToQueued(sessionId, message.id);
  }
  sync.invalidatePendingQueue(sessionId);
}

/** Waits for the message before it, which a slow wake or a repeated call would otherwise let it overtake. */
function handOver(sessionId: string, machineId: string | undefined, message: OutboxMessage) {
  const woken = machineId && machineReconnectSession(machineId, sessionId);
  return callsBySession.run(sessionId, async () => {
    await woken;
    return sessionQueueMessage(sessionId, message);
  });
}
