/** How messages leave a conversation's composer, and how queued ones come back into it. */
import type { MessageDispatch, WithdrawalRefusal } from '@/sync/outbox/messageDispatch';
import { permanentValidationReason } from '@/sync/outbox/permanentValidation';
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
  /** Uses the words as the answer to what the composer quotes; null when it quotes nothing. */
  releaseBlockers(sessionId: string, reply: string): Promise<boolean> | null;
  queuedMessages(sessionId: string): readonly OutboxMessage[];
  /** A message went out, or an answer. */
  onSent(): void;
  /** The machine will never take the message. */
  tellRejected(reason: string): void;
  tellNotWithdrawn(refusal: WithdrawalRefusal): void;
};

/** None of the operations fails: what goes wrong shows on the message or in a dialog. */
export function createComposerSending(
  holder: ComposerHolder,
  { dispatch, releaseBlockers, queuedMessages, onSent, tellRejected, tellNotWithdrawn }: SendingServices,
) {
  const { sessionId } = holder;

  /** Lets the words answer what the composer quotes, and hands over everything else. */
  async function send(handOver: (message: OutboxMessage) => Promise<boolean>): Promise<void> {
    const { isSending, ...composed } = holder.content();
    // The words still stand in the composer, and a second press would send them as a message too.
    if (isSending) return;
    const reply = plainReply(composed);
    const release = reply && releaseBlockers(sessionId, reply);
    if (release) {
      holder.setSending(true);
      const isAnswer = await release.catch(() => false);
      holder.setSending(false);
      if (isAnswer) {
        holder.takeAway(composed);
        onSent();
        return;
      }
    }

    const { text, images, skills, attachments, replyTo, goalMode, goalBudget } = composed;
    if (isEmptyOutboxSubmission(text, images, skills, attachments)) return;
    // A machine takes an id only once: should the words be on their way to it since the last run, no twin is made.
    const id = (reply && holder.unsentId(text)) || randomUUID();
    // Before any call, so that the next message can be written meanwhile.
    holder.takeAway(composed);
    const message = composeOutboxMessage({
      id,
      text,
      images: [...images],
      skills: [...skills],
      attachments: [...attachments],
      replyTo,
      goalMode,
      goalBudget,
    });
    await deliver(message, handOver);
  }

  async function deliver(
    message: OutboxMessage,
    handOver: (message: OutboxMessage) => Promise<boolean>,
  ): Promise<void> {
    try {
      if (await handOver(message)) onSent();
    } catch (error) {
      const reason = permanentValidationReason(error);
      if (reason) tellRejected(reason);
    }
  }

  const queue = (message: OutboxMessage) => dispatch.queue(sessionId, message);
  const steer = (message: OutboxMessage) => dispatch.steer(sessionId, message);

  async function withdraw(id: string, toSteer = false): Promise<OutboxMessage | null> {
    const outcome = await dispatch.withdraw(sessionId, id, { toSteer });
    if (outcome !== 'claimed' && outcome !== 'unanswered') return outcome;
    tellNotWithdrawn(outcome);
    return null;
  }

  async function steerQueued(id: string): Promise<void> {
    const message = await withdraw(id, true);
    if (message) await deliver(message, steer);
  }

  return {
    send: () => send(queue),

    /** Into the running turn. An empty composer steers the messages that wait, in their order. */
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
