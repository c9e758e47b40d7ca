import type { ComposerState } from './composerHolder';
import type { SessionComposer } from './composerStore';

/** What the composer holds, and the operations that change it, as its view names them. */
export const composerContentProps = (composer: SessionComposer, held: ComposerState) => ({
  value: held.text,
  onChangeText: composer.type,
  isSending: held.isSending,
  pendingImages: held.images,
  onAddImage: composer.addImage,
  onRemoveImage: composer.removeImage,
  pendingAttachments: held.attachments,
  onRemoveAttachment: composer.removeAttachment,
  onRetryAttachment: composer.retryAttachment,
  replyTo: held.replyTo,
  onCancelReply: composer.cancelReply,
});
