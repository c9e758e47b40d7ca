import { useRef } from 'react';
import { resolveComposerVision, sendsVisionImages } from '@/components/composer/composerVision';
import { showToast } from '@/components/ui/toast/toast';
import type { ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ModelList } from '@/sync/ops/models';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { t } from '@/text';
import type { SessionComposer } from './composerStore';

/** How images go along with a message: inside it, or only as files when the model can't see them. */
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

  const isTold = useRef(false);
  const onAddAttachment = (attachment: ComposerAttachment) => {
    if (!supportsVision && attachment.kind === 'image' && !isTold.current) {
      isTold.current = true;
      showToast({ title: t('i18nSession.imageSentAsFile') });
    }
    composer.addAttachment(attachment);
  };
  return { supportsVision, onAddAttachment };
}
