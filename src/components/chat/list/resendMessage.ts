/** Rewinds a conversation to before one of the user's messages, and sends that again, as it was or edited. */
import { Modal } from '@/modal';
import { isCefPaneRoute } from '@/platform/paneBridge';
import { clearCache } from '@/sync/cache/messageCache';
import { machineIdForSession } from '@/sync/ops/envelope';
import { machineRewindSession } from '@/sync/ops/sessionLists';
import { messageDispatch } from '@/sync/outbox/messageDispatch';
import { permanentValidationReason } from '@/sync/outbox/permanentValidation';
import type { SentImage } from '@/sync/outbox/userRecord';
import { storage } from '@/sync/store/storage';
import { composeOutboxMessage, type OutboxMessage } from '@/sync/submissions/outboxMessage';
import { readSentText, type SentText } from '@/sync/submissions/sendPayload';
import { sync } from '@/sync/sync';
import type { ReplyTo } from '@/sync/transcript/records/messageMeta';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { randomUUID } from '@/utils/randomUUID';
import { withOwnWords } from '../message/ownWords';
import type { ResendOutcome } from '../message/turnActions';
import { persistedMessageId } from './buildChatRows';
import { readSentImage } from './readSentImage';

/**
 * Only one resend runs at a time, from its confirmation on. It shows its own failures to the user.
 * @param markPending called with the id of the row that is being sent again, and with null afterwards
 */
export function createResend(sessionId: string, markPending: (rowId: string | null) => void) {
  let isBusy = false;

  return async (message: UserTextMessage, words: string): Promise<ResendOutcome> => {
    const sent = withOwnWords(message, words);
    if (isBusy || (!sent.text && !message.images?.length)) return 'declined';
    const machineId = machineIdForSession(sessionId);
    if (!machineId) {
      Modal.alert(t('i18nMerge.resendUnavailable'), t('i18nMerge.missingMachine'));
      return 'failed';
    }

    isBusy = true;
    try {
      const failed = failedMessage(sessionId, message);
      if (!failed && !(await confirmRewind())) return 'declined';
      markPending(message.id);
      if (failed) return await sendFailed(sessionId, failed, words);
      return await resendMessage(machineId, sessionId, message, sent);
    } finally {
      isBusy = false;
      markPending(null);
    }
  };
}

/** Set if no record of the message came back: the machine has nothing to rewind to, and nothing needs to be removed. */
function failedMessage(sessionId: string, message: UserTextMessage): OutboxMessage | undefined {
  if (!message.meta?.deliveryState) return undefined;
  const submissions = storage.getState().sessionSubmissions.get(sessionId);
  return submissions?.find(({ id }) => id === persistedMessageId(message))?.payload;
}

async function sendFailed(sessionId: string, failed: OutboxMessage, words: string): Promise<ResendOutcome> {
  const { text } = withOwnWords(failed, words);
  // A machine accepts an id only once. If the first attempt reached it after all, the same words then make no duplicate, but
  // changed ones would be dropped.
  const isAsItWas = text === failed.text.trim();
  if (!isAsItWas) sync.forgetSubmission(sessionId, failed.id);
  try {
    await messageDispatch.queue(sessionId, isAsItWas ? failed : { ...failed, id: randomUUID(), text });
    return 'sent';
  } catch (error) {
    Modal.alert(t('i18nMerge.resendFailed'), permanentValidationReason(error) ?? failureText(error));
    return 'failed';
  }
}

function confirmRewind(): Promise<boolean> {
  const resend = t('i18nMerge.resend');
  return Modal.confirm(resend, t('i18nMerge.resendConfirm'), { confirmText: resend, destructive: true });
}

async function resendMessage(
  machineId: string,
  sessionId: string,
  message: UserTextMessage,
  { text, displayText }: Pick<UserTextMessage, 'text' | 'displayText'>,
): Promise<ResendOutcome> {
  let isRewound = false;
  try {
    // Done first, since the rewind deletes the images that only the machine has.
    const images = await Promise.all((message.images ?? []).map((image) => readSentImage(image, sessionId)));
    const messageId = persistedMessageId(message);
    const { replyTo } = message.meta ?? {};
    await rewind(machineId, sessionId, messageId, { text, displayText, images, replyTo });
    isRewound = true;
    // What stays in the cache is replaced with the next load.
    await clearCache(sessionId).catch(() => {});
    storage.getState().resetSessionMessages(sessionId);
    // The new bubble replaces it, and keeps the words whether or not they can be sent.
    sync.forgetSubmission(sessionId, messageId);
    const { accepted } = await sync.sendMessage(
      sessionId,
      text,
      displayText,
      images.length > 0 ? images : undefined,
      {
        attachments: message.attachments,
        replyTo,
      },
    );
    // A pane's page passes its messages to the main window, and never learns whether they were accepted.
    if (!accepted && !isCefPaneRoute()) throw new Error(t('i18nMerge.resendNotAccepted'));
    return 'sent';
  } catch (error) {
    Modal.alert(t('i18nMerge.resendFailed'), failureText(error));
    return 'failed';
  } finally {
    // With the new bubble in it, the emptied transcript counts as loaded, and would only be continued.
    if (isRewound) void sync.loadLatestMessages(sessionId, 'resend');
    sync.onSessionVisible(sessionId);
  }
}

/**
 * The machine may delete the message while its answer gets lost. The outbox therefore gets the words before the rewind:
 * if the transcript comes back without the message, it shows as one that failed.
 */
async function rewind(
  machineId: string,
  sessionId: string,
  messageId: string,
  { images, replyTo, ...sent }: SentText & { images: readonly SentImage[]; replyTo?: ReplyTo },
): Promise<void> {
  const kept = composeOutboxMessage({
    id: messageId,
    ...readSentText(sent),
    images: images.map((image) => ({ ...image, uri: `data:${image.media_type};base64,${image.data}` })),
    replyTo,
    goalMode: false,
    goalBudget: null,
  });
  sync.addLocalSubmission(sessionId, kept, 'sending');
  try {
    await machineRewindSession(machineId, sessionId, messageId);
  } catch (error) {
    // A page that was read before the deletion may have settled it.
    sync.addLocalSubmission(sessionId, kept, 'sending');
    sync.markOptimisticUserMessageFailed(sessionId, messageId);
    // A refusal proves nothing either, since the message may be gone already. This checks whether the transcript still has
    // it.
    sync.invalidatePendingQueue(sessionId);
    throw error;
  }
}
