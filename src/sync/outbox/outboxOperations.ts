/** What callers do with a message between the composer and the transcript. Its bubble follows by itself. */
import type { SyncMembers } from '../engine/syncMembers';
import type { OutboxMessage } from '../submissions/outboxMessage';
import { currentLiveSubscriberSessionIds } from '../transcript/loadRules/liveSubscription';
import type { OptimisticDelivery } from './optimisticDelivery';
import { hasLocalSubmissions, type PendingQueueSync } from './pendingQueueSync';
import type { UserRecord } from './userRecord';

type Members = Pick<SyncMembers, 'loadSessionMessageDetails' | 'reloadSessionMessages'>;

export type OutboxOperations = ReturnType<typeof createOutboxOperations>;

export function createOutboxOperations(
  sync: Members,
  queue: PendingQueueSync,
  delivery: Pick<OptimisticDelivery, 'noteAccepted'>,
) {
  const forgetSubmission = (sessionId: string, id: string) => queue.noteForgotten(sessionId, id);

  /** Resolves with the ids whose messages are in the transcript. Rejects when the machine can't be reached. */
  const findCanonicalUserMessageIds = async (sessionId: string, ids: readonly string[]): Promise<string[]> =>
    (await findUserRecords(sync, sessionId, ids)).map(({ id }) => id);

  return {
    hasLocalSubmissions,
    addLocalSubmission: (sessionId: string, message: OutboxMessage, state: 'queued' | 'sending') =>
      queue.addLocal(sessionId, message, state),
    beginSubmissionWithdrawal: (sessionId: string, id: string) => queue.beginWithdrawal(sessionId, id),
    markSubmissionSending: (sessionId: string, id: string) => queue.noteSending(sessionId, id),
    rollbackSubmissionToQueued: (sessionId: string, id: string) => queue.rollbackToQueued(sessionId, id),
    /** "unsure" after a removal that got no answer. */
    noteSubmissionInHostQueue: (sessionId: string, id: string, inHostQueue: 'listed' | 'unsure') =>
      queue.noteInHostQueue(sessionId, id, inHostQueue),
    forgetSubmission,
    noteSubmissionAccepted: (sessionId: string, id: string) => delivery.noteAccepted(sessionId, id),

    /** The transcript is loaded again because a message may have arrived although its sending failed. */
    markOptimisticUserMessageFailed: (sessionId: string, id: string, reason?: string) => {
      queue.noteFailed(sessionId, id, reason);
      sync.reloadSessionMessages(sessionId);
    },

    addToHostQueue: (...addition: Parameters<PendingQueueSync['add']>) => queue.add(...addition),
    invalidatePendingQueue: (sessionId: string) => queue.invalidate(sessionId),
    refreshOpenSessionQueues: () => {
      for (const sessionId of currentLiveSubscriberSessionIds()) queue.invalidate(sessionId);
    },

    findCanonicalUserMessageIds,
    /** Forgets the messages that are in the transcript, and resolves with their ids. */
    settleSubmissionsFromCanonical: async (sessionId: string, ids: readonly string[]): Promise<string[]> => {
      const found = await findCanonicalUserMessageIds(sessionId, ids);
      for (const id of found) forgetSubmission(sessionId, id);
      return found;
    },
  };
}

/** The machine's own records of the messages with these ids. */
export async function findUserRecords(
  sync: Pick<SyncMembers, 'loadSessionMessageDetails'>,
  sessionId: string,
  ids: readonly string[],
): Promise<UserRecord[]> {
  if (ids.length === 0) return [];
  const records = await sync.loadSessionMessageDetails(sessionId, ids);
  return records.filter(
    (record): record is UserRecord =>
      record.role === 'user' && !record.meta?.deliveryState && ids.includes(record.id),
  );
}
