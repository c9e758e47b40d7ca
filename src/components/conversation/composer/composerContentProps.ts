import type { ComposerState } from '@/components/drafts/composerHolder';
import type { SessionComposer } from '@/components/drafts/composerStore';

/** Maps the composer's content, and the operations that change it, to the props of its view. */
export const composerContentProps = (composer: SessionComposer, content: ComposerState) => ({
  value: content.text,
  onChangeText: composer.type,
  isSending: content.isSending,
  pendingImages: content.images,
  onAddImage: composer.addImage,
  onRemoveImage: composer.removeImage,
  pendingAttachments: content.attachments,
  onRemoveAttachment: composer.removeAttachment,
  onRetryAttachment: composer.retryAttachment,
  replyTo: content.replyTo,
  onCancelReply: composer.cancelReply,
});
