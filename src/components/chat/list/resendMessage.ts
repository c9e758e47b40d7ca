/** Rewinds a conversation to before one of the user's messages, and sends that again, as it was or edited. */
import { Modal } from '@/modal';
import { isCefPaneRoute } from '@/platform/paneBridge';
import { clearCache } from '@/sync/cache/messageCache';
import { machineIdForSession } from '@/sync/ops/envelope';
import { machineRewindSession } from '@/sync/ops/sessionLists';
import type { SentImage } from '@/sync/outbox/userRecord';
import { storage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import type { ResendOutcome } from '../message/turnActions';
import { persistedMessageId } from './buildChatRows';
import { readSentImage } from './readSentImage';

/**
 * One resend at a time, from its question on. It tells the user of its own failures.
 * @param markPending is told the row that is being sent again, and null afterwards
 */
export function createResend(sessionId: string, markPending: (rowId: string | null) => void) {
  let isBusy = false;

  return async (message: UserTextMessage, written: string): Promise<ResendOutcome> => {
    const text = written.trim();
    if (isBusy || (!text && !message.images?.length)) return 'declined';
    const machineId = machineIdForSession(sessionId);
    if (!machineId) {
      Modal.alert(t('i18nMerge.resendUnavailable'), t('i18nMerge.missingMachine'));
      return 'failed';
    }

    isBusy = true;
    try {
      const resend = t('i18nMerge.resend');
      const question = t('i18nMerge.resendConfirm');
      if (!(await Modal.confirm(resend, question, { confirmText: resend, destructive: true })))
        return 'declined';
      markPending(message.id);
      return await resendMessage(machineId, sessionId, message, text);
    } finally {
      isBusy = false;
      markPending(null);
    }
  };
}

async function resendMessage(
  machineId: string,
  sessionId: string,
  message: UserTextMessage,
  text: string,
): Promise<ResendOutcome> {
  try {
    // The rewind deletes the images that only the machine holds.
    const images = await Promise.all((message.images ?? []).map((image) => readSentImage(image, sessionId)));
    await machineRewindSession(machineId, sessionId, persistedMessageId(message));
    await sendAfterRewind(sessionId, message, text, images).catch((error) => {
      keepAsDraft(sessionId, text);
      throw error;
    });
    return 'sent';
  } catch (error) {
    Modal.alert(t('i18nMerge.resendFailed'), errorText(error));
    return 'failed';
  } finally {
    sync.onSessionVisible(sessionId);
  }
}

async function sendAfterRewind(
  sessionId: string,
  { attachments, meta }: UserTextMessage,
  text: string,
  images: readonly SentImage[],
): Promise<void> {
  // What stays in the cache is replaced with the next load.
  await clearCache(sessionId).catch(() => {});
  storage.getState().resetSessionMessages(sessionId);
  const { accepted } = await sync.sendMessage(
    sessionId,
    text,
    undefined,
    images.length > 0 ? images : undefined,
    {
      attachments,
      replyTo: meta?.replyTo,
    },
  );
  // A pane's page hands its messages to the main window, and never learns more.
  if (!accepted && !isCefPaneRoute()) throw new Error(t('i18nMerge.resendNotAccepted'));
}

function keepAsDraft(sessionId: string, text: string): void {
  const { sessions, updateSessionDraft } = storage.getState();
  if (text && !sessions.get(sessionId)?.draft) updateSessionDraft(sessionId, text);
}
