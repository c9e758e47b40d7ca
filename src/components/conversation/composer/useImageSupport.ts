import { useRef } from 'react';
import { resolveComposerVision, sendsVisionImages } from '@/components/composer/composerVision';
import type { SessionComposer } from '@/components/drafts/composerStore';
import { showToast } from '@/components/ui/toast/toast';
import type { ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ModelList } from '@/sync/ops/models';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { t } from '@/text';

/** Decides how images are sent: within the message, or only as files if the model doesn't accept images. */
export function useImageSupport(
  composer: SessionComposer,
  { models, defaultModelId }: ModelList,
  metadata: Metadata | null | undefined,
) {
  const supportsVision = sendsVisionImages(
    resolveComposerVision({
      sessionModelId: metadata?.proxyModelId || metadata?.modelId || 'default',
      defaultModelId,
      models,
    }),
  );

  const hasShownNotice = useRef(false);
  const onAddAttachment = (attachment: ComposerAttachment) => {
    if (!supportsVision && attachment.kind === 'image' && !hasShownNotice.current) {
      hasShownNotice.current = true;
      showToast({ title: t('i18nSession.imageSentAsFile') });
    }
    composer.addAttachment(attachment);
  };
  return { supportsVision, onAddAttachment };
}
