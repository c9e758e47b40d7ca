/** Uploads the files and images of a composer to the conversation's machine while the user is still writing. */

import { type ComposerAttachment, MAX_ATTACHMENT_BYTES } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import type { uploadAttachment } from '@/sync/files/uploadAttachment';
import type { OutboxMessage } from '@/sync/submissions/outboxMessage';
import { failureWords } from '@/text/failureWords';
import { isConnectionFailure } from '@/utils/loadError';
import { randomUUID } from '@/utils/randomUUID';
import { isMachineAwayError, isTransientSocketFailure, RpcError } from '@/utils/rpcError';
import type { ComposerHolder } from './composerHolder';
import { imagesAfterAttachmentRemoved, pairedAttachmentForImage } from './pairedAttachments';

/** The properties of a conversation's machine that matter for files. */
export type FileTarget = {
  machineId: string | undefined;
  /** The agent runs on this device, and can read its files. */
  isThisDevice: boolean;
  /** False once the machine has reported that it accepts no uploads. */
  takesUploads: boolean;
};

export type FileServices = {
  targetOf(sessionId: string): FileTarget;
  upload: typeof uploadAttachment;
  /** Null while the machine can be reached; else resolves once it can be again. */
  untilReached(machineId: string): Promise<void> | null;
};

export function createComposerFiles(
  holder: ComposerHolder,
  { targetOf, upload, untilReached }: FileServices,
) {
  const { sessionId, store } = holder;

  const transfer = async (attachment: ComposerAttachment): Promise<void> => {
    const { id } = attachment;
    const target = targetOf(sessionId);
    if (attachment.path && target.isThisDevice) {
      // The transfer may have failed before the machine was known to be this device.
      if (attachment.transfer.state === 'failed')
        holder.changeAttachment(id, { transfer: { state: 'ready' } });
      return;
    }
    const error = refusalOf(attachment, target);
    if (error || !target.machineId) {
      holder.changeAttachment(id, { transfer: { state: 'failed', error } });
      return;
    }
    const showProgress = (progress: number) =>
      holder.changeAttachment(id, { transfer: { state: 'uploading', progress } });
    showProgress(0);
    try {
      const options = { sessionId, onProgress: showProgress };
      const { path: remotePath } = await upload(target.machineId, attachment, options);
      holder.changeAttachment(id, { data: undefined, transfer: { state: 'done', progress: 1, remotePath } });
    } catch (error) {
      const reached = isOnTheWay(error) ? untilReached(target.machineId) : null;
      if (!reached) {
        holder.changeAttachment(id, { transfer: { state: 'failed', error: failureWords(error) } });
        return;
      }
      holder.changeAttachment(id, { transfer: { state: 'waiting' } });
      await reached;
      const current = holder.content().attachments.find((other) => other.id === id);
      if (current?.transfer.state === 'waiting') await transfer(current);
    }
  };

  const addAttachment = (attachment: ComposerAttachment) => {
    holder.addAttachment(attachment);
    void transfer(attachment);
  };

  return {
    addAttachment,
    /** Adds what another composer held, and uploads again what it had not finished uploading. */
    takeOver: (message: OutboxMessage) => {
      holder.putBack(message);
      for (const attachment of message.attachments) {
        const { state } = attachment.transfer;
        if (state === 'uploading' || state === 'waiting') void transfer(attachment);
      }
    },
    retryAttachment: (id: string) => {
      const attachment = holder.content().attachments.find((other) => other.id === id);
      if (attachment?.transfer.state === 'failed') void transfer(attachment);
    },
    /** Removes the image with the same id as well. */
    removeAttachment: (id: string) =>
      store.setState(({ attachments, images }) => ({
        attachments: attachments.filter((other) => other.id !== id),
        images: imagesAfterAttachmentRemoved(
          images,
          attachments.find((other) => other.id === id),
        ),
      })),

    /** Adds an image to the message. If the machine accepts uploads, the image is also uploaded as a file. */
    addImage: (image: ComposerImage) => {
      const id = image.id ?? randomUUID();
      holder.addImage({ ...image, id });
      const { machineId, takesUploads } = targetOf(sessionId);
      if (machineId && takesUploads) addAttachment(pairedAttachmentForImage(image, id));
    },
    removeImage: (index: number) =>
      store.setState(({ attachments, images }) => ({
        images: images.filter((_image, at) => at !== index),
        attachments: attachments.filter(({ id }) => id !== images[index]?.id),
      })),
  };
}

/** Whether the file didn't get to the machine, which has not refused it. */
function isOnTheWay(error: unknown): boolean {
  // Before the first upload, the app's own code for it may not load.
  const isLost = !(error instanceof RpcError) && isConnectionFailure(error);
  return isLost || isMachineAwayError(error) || isTransientSocketFailure(error);
}

/** Returns a code that the attachment's pill translates, or an empty string if the file can be uploaded. */
function refusalOf({ size }: ComposerAttachment, { machineId, takesUploads }: FileTarget): string {
  if (!machineId) return 'session-attachment:no-machine';
  if (!takesUploads) return 'session-attachment:upgrade';
  if (size <= MAX_ATTACHMENT_BYTES) return '';
  return `session-attachment:limit:${Math.floor(MAX_ATTACHMENT_BYTES / 1024 / 1024)}`;
}
