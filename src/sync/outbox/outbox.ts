/** Sends the user's messages from the composer to the agent, as the sync engine offers it. */
import type { Clock } from '@/utils/clock';
import type { SyncMembers } from '../engine/syncMembers';
import { storage } from '../store/storage';
import { followSubmissions } from '../submissions/unsentTexts';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { OptimisticDelivery, type VerifyDelivery } from './optimisticDelivery';
import { createOutboxOperations, findUserRecords } from './outboxOperations';
import { pendingQueueSync } from './pendingQueueSync';
import { keepQueueCopy } from './queueCopy';
import { createSendingOrder, type WakeAgent } from './sendingOrder';
import { MessageSender } from './sendMessage';

type Members = Pick<
  SyncMembers,
  | 'getCredentials'
  | 'loadSessionMessageDetails'
  | 'loadVisibleSessionMessages'
  | 'reloadSessionMessages'
  | 'residentTailContinuable'
  | 'transcriptCursor'
  | 'transcriptScopes'
>;

/**
 * @param sync may still be in the making: it is not used before the first message is sent or looked for
 * @returns among the operations `endOutbox`, which only tests need, since the engine never ends
 */
export function createOutbox(sync: Members, clock?: Clock, wake?: WakeAgent) {
  const optimisticDelivery = new OptimisticDelivery(pendingQueueSync, verifyThrough(sync), clock);
  const operations = createOutboxOperations(sync, pendingQueueSync, optimisticDelivery);
  const order = createSendingOrder(operations.rollbackSubmissionToQueued, clock, wake);
  const sender = new MessageSender(
    sync,
    order,
    optimisticDelivery,
    operations.markOptimisticUserMessageFailed,
    clock,
  );
  pendingQueueSync.setCanonicalProbe(operations.findCanonicalUserMessageIds);

  const endOutbox = storage.subscribe(
    ({ sessionSubmissions, sessions }, { sessionSubmissions: previous }) => {
      if (sessionSubmissions === previous) return;
      for (const [sessionId, submissions] of sessionSubmissions) {
        if (submissions !== previous.get(sessionId)) {
          const { machineId } = sessions.get(sessionId)?.metadata ?? {};
          followSubmissions({ id: sessionId, machineId }, submissions, previous.get(sessionId));
          keepQueueCopy(sessionId, submissions, previous.get(sessionId));
          optimisticDelivery.projectSubmissions(sessionId, submissions);
        }
      }
    },
  );

  return {
    ...operations,
    optimisticDelivery,
    sendMessage: sender.sendMessage,
    sendInOrder: order.send,
    callBack: order.callBack,
    /** Adds records that reach a transcript one by one, rather than with a page. */
    upsertSessionMessages: (sessionId: string, records: readonly NormalizedMessage[]): void => {
      optimisticDelivery.onUpsert(sessionId, records);
      storage.getState().upsertSessionMessages(sessionId, records);
    },
    endOutbox,
  };
}

/** The catch-up and the load may both end before the transcript has come, so the record is requested by its id. */
function verifyThrough(sync: Members): VerifyDelivery {
  return async (sessionId, id) => {
    if (!sync.residentTailContinuable(sessionId) || !sync.transcriptCursor.catchUp(sessionId)) {
      const reason = 'verify-before-fail';
      const options = { force: true, silent: true, preserveViewport: true, reason };
      await sync.loadVisibleSessionMessages(sessionId, options);
    }
    const [record] = await findUserRecords(sync, sessionId, [id]);
    return record;
  };
}
