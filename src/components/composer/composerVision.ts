/** Finds out whether the conversation's model accepts images. */
import type { LlmProfile } from '@/sync/models/llmProfile';

export type ComposerVision = 'vision' | 'text-only' | 'unknown';

export function resolveComposerVision({
  sessionModelId,
  defaultModelId,
  models,
}: {
  /** "default" stands for the machine's default model. */
  sessionModelId: string | null | undefined;
  defaultModelId: string | null | undefined;
  models: readonly LlmProfile[];
}): ComposerVision {
  const effectiveId = sessionModelId === 'default' ? defaultModelId : sessionModelId;
  const model = models.find(({ id }) => id === effectiveId) ?? models.find(({ id }) => id === sessionModelId);
  if (typeof model?.supportsVision !== 'boolean') return 'unknown';
  return model.supportsVision ? 'vision' : 'text-only';
}

/** A model that doesn't say is assumed to accept images. */
export function sendsVisionImages(vision: ComposerVision): boolean {
  return vision !== 'text-only';
}
