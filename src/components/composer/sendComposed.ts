/** What becomes of a text that leaves the composer: the answer to what the composer quotes, or else a message. */
import { answerFromComposer } from '@/components/decisions/composerAnswer';
import { Modal } from '@/modal';
import { permanentValidationReason } from '@/sync/outbox/permanentValidation';
import { queueOutboxMessage } from '@/sync/outbox/queueOutboxMessage';
import { storage } from '@/sync/store/storage';
import { composeOutboxMessage } from '@/sync/submissions/outboxMessage';
import { requestSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import type { ReplyTo } from '@/sync/transcript/records/messageMeta';
import { t } from '@/text';
import { trackMessageSent } from '@/track/tracking';
import { randomUUID } from '@/utils/randomUUID';

/** Never fails: a message that did not get through stays in the transcript and says so. */
export async function sendComposed(sessionId: string, text: string, replyTo: ReplyTo | null): Promise<void> {
  // Words that could not be used as an answer must not be lost.
  const isAnswer = await answerFromComposer(sessionId, text).catch(() => false);
  try {
    if (!isAnswer) {
      // A window that the user has paged back has no room for the message, and would not show its answer.
      if (storage.getState().sessionMessages.get(sessionId)?.windowDirection === 'older') {
        requestSessionTailRestore(sessionId);
      }
      const plain = { images: [], skills: [], goalMode: false, goalBudget: null };
      await queueOutboxMessage(
        sessionId,
        composeOutboxMessage({ ...plain, id: randomUUID(), text, replyTo }),
      );
    }
    trackMessageSent();
  } catch (error) {
    const reason = permanentValidationReason(error);
    if (reason) Modal.alert(t('common.error'), reason);
  }
}
