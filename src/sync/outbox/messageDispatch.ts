/**
 * Sends a composed message to its machine's queue or straight into the running turn, and takes it back out of the
 * queue. A message shows at once, as a bubble or as queued, and one that could not be sent stays as a bubble that
 * says so.
 */
import { nowOf } from '@/utils/otherClocks';
import { mayHaveRun } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { machineIdForSession } from '../ops/envelope';
import { sessionQueueMessage, sessionQueueRemove } from '../ops/messageQueue';
import { resolveSessionRuntimeState } from '../session/runtimeState';
import { storage } from '../store/storage';
import type { OutboxMessage } from '../submissions/outboxMessage';
import { buildOutboxDispatch } from '../submissions/sendPayload';
import { queuedPayloads, type Submission } from '../submissions/submissions';
import { type Sync, sync } from '../sync';
import { requestSessionTailRestore } from '../transcript/jumps/tailRestore';
import { permanentValidationReason } from './permanentValidation';
import type { SendingTurn } from './sendingOrder';
import { submitAfterSocketRecovery } from './sendMessageLocal';

export type { ComposerContent } from '../submissions/composerContent';

/** Why a message could not be withdrawn. */
export type WithdrawalRefusal =
  /** The agent has it, or another device withdrew it. */
  | 'claimed'
  /** The machine did not answer: the message stays. */
  | 'unanswered';

export type DispatchServices = {
  outbox: Pick<
    Sync,
    | 'addLocalSubmission'
    | 'addToHostQueue'
    | 'beginSubmissionWithdrawal'
    | 'callBack'
    | 'forgetSubmission'
    | 'invalidatePendingQueue'
    | 'markOptimisticUserMessageFailed'
    | 'markSubmissionSending'
    | 'noteSubmissionAccepted'
    | 'noteSubmissionInHostQueue'
    | 'reloadSessionMessages'
    | 'rollbackSubmissionToQueued'
    | 'sendInOrder'
    | 'sendMessage'
    | 'settleSubmissionsFromCanonical'
  >;
  queueMessage: typeof sessionQueueMessage;
  unqueueMessage: typeof sessionQueueRemove;
  waitUntilConnected(): Promise<void>;
};

export function createMessageDispatch({
  outbox,
  queueMessage,
  unqueueMessage,
  waitUntilConnected,
}: DispatchServices) {
  const withdrawing = new Set<string>();

  /**
   * Hands a message that shows already to the machine, which gives it to the agent at once or when that is free. Resolves with
   * how it went, or with null when it was withdrawn meanwhile.
   */
  async function deliver(
    sessionId: string,
    message: OutboxMessage,
    { isSteered = false, isResumed = false, beforeWrite = () => {} } = {},
  ): Promise<'steered' | 'queued' | null> {
    const { id, text, goalMode, goalBudget } = message;
    const hand = async (turn: SendingTurn) => {
      // The app may have been closed before the answer came.
      if (isResumed && (await outbox.settleSubmissionsFromCanonical(sessionId, [id])).length > 0) return null;
      // By the time that it can be sent, the turn for which it was meant may be over.
      if (isSteered && !turn.hasWaited() && (await steerNow(sessionId, message, turn))) return 'steered';
      beforeWrite();
      turn.begin();
      const { dispatched } = await outbox.addToHostQueue(sessionId, id, () =>
        queueMessage(sessionId, message),
      );
      return { isTaken: dispatched, hasWaited: isResumed || turn.hasWaited() };
    };
    try {
      const answer = await outbox.sendInOrder(sessionId, id, hand, isResumed);
      if (answer === null || answer === 'steered') return answer;
      if (answer.isTaken && !answer.hasWaited) {
        outbox.markSubmissionSending(sessionId, id);
        outbox.noteSubmissionAccepted(sessionId, id);
      } else {
        // A new bubble would take the user to it, who may be reading something else by now: the transcript's row won't.
        outbox.noteSubmissionInHostQueue(sessionId, id, 'listed');
      }
      if (answer.isTaken) {
        if (goalMode && text.trim()) showGoal(sessionId, text.trim(), goalBudget);
        outbox.reloadSessionMessages(sessionId);
      }
      return 'queued';
    } catch (error) {
      markFailed(sessionId, id, error);
      // The machine may have queued the message, and only its answer got lost.
      outbox.invalidatePendingQueue(sessionId);
      throw error;
    }
  }

  /** Resolves with false when the message must go through the queue. */
  async function steerNow(sessionId: string, message: OutboxMessage, turn: SendingTurn): Promise<boolean> {
    const { id } = message;
    const { text, displayText, images, ...details } = buildOutboxDispatch(message);
    turn.begin();
    try {
      const options = { ...details, skipOptimistic: true, onDelivered: turn.release };
      const { accepted } = await outbox.sendMessage(sessionId, text, displayText, images, options);
      if (accepted) outbox.noteSubmissionAccepted(sessionId, id);
      return true;
    } catch (error) {
      if (permanentValidationReason(error) || mayHaveRun(error)) throw error;
      outbox.rollbackSubmissionToQueued(sessionId, id);
      return false;
    }
  }

  function markFailed(sessionId: string, id: string, error: unknown): void {
    outbox.markSubmissionSending(sessionId, id);
    outbox.markOptimisticUserMessageFailed(sessionId, id, permanentValidationReason(error) ?? undefined);
  }

  /** Takes a message out of the machine's queue. */
  async function unqueue(
    sessionId: string,
    id: string,
    isUnsure: boolean,
  ): Promise<'removed' | 'delivered' | WithdrawalRefusal> {
    // After a call that got no answer, the removal may already have taken effect: then only the transcript can decide.
    let mayBeGone = isUnsure;
    const ask = async () => {
      try {
        return await unqueueMessage(sessionId, id);
      } catch (error) {
        mayBeGone = true;
        throw error;
      }
    };
    try {
      const { removed } = await submitAfterSocketRecovery(ask, waitUntilConnected);
      if (removed) return 'removed';
    } catch {
      return 'unanswered';
    }
    try {
      const delivered = await outbox.settleSubmissionsFromCanonical(sessionId, [id]);
      if (delivered.includes(id)) return 'delivered';
      return mayBeGone ? 'removed' : 'claimed';
    } catch {
      return mayBeGone ? 'unanswered' : 'claimed';
    }
  }

  return {
    /**
     * Resolves with false when the message was withdrawn meanwhile. Rejects after its bubble shows the failure.
     * @param beforeWrite throws once the machine must not get the message any more
     */
    async queue(sessionId: string, message: OutboxMessage, beforeWrite?: () => void): Promise<boolean> {
      showNewestMessages(sessionId);
      outbox.addLocalSubmission(sessionId, message, isBusy(sessionId) ? 'queued' : 'sending');
      return (await deliver(sessionId, message, { beforeWrite })) !== null;
    },

    /** Sends what waited when the app was closed, unless the machine has taken it. Resolves and rejects like `queue`. */
    async resume(sessionId: string, message: OutboxMessage): Promise<boolean> {
      outbox.addLocalSubmission(sessionId, message, 'queued');
      return (await deliver(sessionId, message, { isResumed: true })) !== null;
    },

    /**
     * Sends the message to the agent in the middle of its turn. When that fails, the message waits in the queue:
     * false.
     */
    async steer(sessionId: string, message: OutboxMessage): Promise<boolean> {
      const { initialGoal } = buildOutboxDispatch(message);
      showNewestMessages(sessionId);
      outbox.addLocalSubmission(sessionId, message, 'sending');
      if (initialGoal) showGoal(sessionId, initialGoal.objective, message.goalBudget);
      return (await deliver(sessionId, message, { isSteered: true })) === 'steered';
    },

    /**
     * Withdraws a queued message. Null when there is nothing to do: it is no longer queued here, is being withdrawn
     * already, or is in the transcript.
     */
    async withdraw(
      sessionId: string,
      id: string,
      { toSteer = false } = {},
    ): Promise<OutboxMessage | WithdrawalRefusal | null> {
      const key = `${sessionId}\u0000${id}`;
      const queued = submissionsOf(sessionId);
      const message = queuedPayloads(queued).find((payload) => payload.id === id);
      if (!message || withdrawing.has(key)) return null;

      const inHostQueue = queued.find((submission) => submission.id === id)?.inHostQueue;
      if (inHostQueue === 'remembered') {
        // Only the machine has the whole message, and it hasn't answered yet.
        outbox.invalidatePendingQueue(sessionId);
        return 'unanswered';
      }
      withdrawing.add(key);
      if (toSteer) outbox.markSubmissionSending(sessionId, id);
      else outbox.beginSubmissionWithdrawal(sessionId, id);
      try {
        const call = await outbox.callBack(sessionId, id);
        const outcome =
          call === 'unsent'
            ? 'removed'
            : await unqueue(sessionId, id, inHostQueue === 'unsure' || call === 'failed');
        switch (outcome) {
          case 'removed':
            if (!toSteer) outbox.forgetSubmission(sessionId, id);
            return message;
          case 'delivered':
            return null;
          case 'claimed':
            outbox.forgetSubmission(sessionId, id);
            outbox.reloadSessionMessages(sessionId);
            return outcome;
          case 'unanswered':
            if (call === 'failed') {
              // The machine may not have it, so it must not look as if it waited there.
              outbox.rollbackSubmissionToQueued(sessionId, id);
              void deliver(sessionId, message).catch(() => {});
            } else outbox.noteSubmissionInHostQueue(sessionId, id, 'unsure');
            return outcome;
        }
      } finally {
        withdrawing.delete(key);
        outbox.invalidatePendingQueue(sessionId);
      }
    },
  };
}

export type MessageDispatch = ReturnType<typeof createMessageDispatch>;

export const messageDispatch: MessageDispatch = createMessageDispatch({
  outbox: sync,
  queueMessage: sessionQueueMessage,
  unqueueMessage: sessionQueueRemove,
  waitUntilConnected: () => apiSocket.waitUntilConnected(),
});

/** The machine's own goal takes the place of this one as soon as it comes. */
function showGoal(sessionId: string, objective: string, tokenBudget: number | null): void {
  const now = new Date(nowOf(machineIdForSession(sessionId))).toISOString();
  storage.getState().updateSessionGoal(sessionId, {
    objective,
    status: 'active',
    tokenBudget,
    tokensUsed: 0,
    consecutiveFailures: 0,
    createdAt: now,
    updatedAt: now,
  });
}

/** A window that the user has paged back has no room for the message, and would not show its answer. */
function showNewestMessages(sessionId: string): void {
  const transcript = storage.getState().sessionMessages.get(sessionId);
  if (transcript?.windowDirection === 'older') requestSessionTailRestore(sessionId);
}

/** While a session's machine is away, its agent may go on working. */
function isBusy(sessionId: string): boolean {
  const session = storage.getState().sessions.get(sessionId);
  return !!session && resolveSessionRuntimeState({ ...session, presence: 'online' }).isBusy;
}

function submissionsOf(sessionId: string): readonly Submission[] {
  return storage.getState().sessionSubmissions.get(sessionId) ?? [];
}
