/** Sends the messages of a conversation's composer, and returns queued ones to it. */
import type { MessageDispatch, WithdrawalRefusal } from '@/sync/outbox/messageDispatch';
import { permanentValidationReason } from '@/sync/outbox/permanentValidation';
import { withMaterialInText } from '@/sync/share/shareMessage';
import { plainReply } from '@/sync/submissions/composerContent';
import {
  composeOutboxMessage,
  isEmptyOutboxSubmission,
  type OutboxMessage,
} from '@/sync/submissions/outboxMessage';
import { randomUUID } from '@/utils/randomUUID';
import type { ComposerHolder } from './composerHolder';

export type SendingServices = {
  dispatch: MessageDispatch;
  /**
   * Tries to use the text as an answer to the request that the composer quotes. Null if it quotes none. Rejects if the answer
   * may not have arrived.
   */
  releaseBlockers(sessionId: string, reply: string): Promise<boolean> | null;
  queuedMessages(sessionId: string): readonly OutboxMessage[];
  /** Called when a message or an answer was sent. */
  onSent(): void;
  /** Called for a message that the machine will never accept. */
  reportRejected(reason: string): void;
  reportNotWithdrawn(refusal: WithdrawalRefusal): void;
};

/** The operations never reject: errors show on the message or in a dialog. */
export function createComposerSending(
  holder: ComposerHolder,
  { dispatch, releaseBlockers, queuedMessages, onSent, reportRejected, reportNotWithdrawn }: SendingServices,
) {
  const { sessionId } = holder;

  /** Sends the text as an answer if the composer quotes a request, and otherwise passes the message to `handOver`. */
  async function send(handOver: (message: OutboxMessage) => Promise<boolean>): Promise<void> {
    const { isSending, ...composed } = holder.content();
    // The text is still in the composer, and a second press would also send it as a message.
    if (isSending) return;
    const reply = plainReply(composed);
    const release = reply && releaseBlockers(sessionId, reply);
    if (release) {
      holder.setSending(true);
      const isAnswer = await release.catch(() => null);
      holder.setSending(false);
      // As a message, the text would wait behind the very request that it answers.
      if (isAnswer === null) return;
      if (isAnswer) {
        holder.takeAway(composed);
        onSent();
        return;
      }
    }

    const { text, images, skills, attachments, replyTo, goalMode, goalBudget } = composed;
    if (isEmptyOutboxSubmission(text, images, skills, attachments)) return;
    // This comes before any request, so that the user can write the next message meanwhile.
    holder.takeAway(composed);
    const message = composeOutboxMessage({
      id: randomUUID(),
      text,
      images: [...images],
      skills: [...skills],
      attachments: [...attachments],
      replyTo,
      goalMode,
      goalBudget,
    });
    await deliver(withMaterialInText(message), handOver);
  }

  async function deliver(
    message: OutboxMessage,
    handOver: (message: OutboxMessage) => Promise<boolean>,
  ): Promise<void> {
    try {
      if (await handOver(message)) onSent();
    } catch (error) {
      const reason = permanentValidationReason(error);
      if (reason) reportRejected(reason);
    }
  }

  const queue = (message: OutboxMessage) => dispatch.queue(sessionId, message);
  const steer = (message: OutboxMessage) => dispatch.steer(sessionId, message);

  async function withdraw(id: string, toSteer = false): Promise<OutboxMessage | null> {
    const outcome = await dispatch.withdraw(sessionId, id, { toSteer });
    if (outcome !== 'claimed' && outcome !== 'unanswered') return outcome;
    reportNotWithdrawn(outcome);
    return null;
  }

  async function steerQueued(id: string): Promise<void> {
    const message = await withdraw(id, true);
    if (message) await deliver(message, steer);
  }

  return {
    send: () => send(queue),
    /** Goes on with a message that was sent before the app was closed. */
    resume: (message: OutboxMessage) => deliver(message, () => dispatch.resume(sessionId, message)),

    /** Sends the message into the running turn. If the composer is empty, steers the queued messages in their order. */
    async steerSend(): Promise<void> {
      const { text, images, skills, attachments } = holder.content();
      if (!isEmptyOutboxSubmission(text, images, skills, attachments)) return send(steer);
      for (const { id } of queuedMessages(sessionId)) await steerQueued(id);
    },

    steerQueued,
    async editQueued(id: string): Promise<void> {
      const message = await withdraw(id);
      if (message) holder.putBack(message);
    },
    async deleteQueued(id: string): Promise<void> {
      await withdraw(id);
    },
  };
}
