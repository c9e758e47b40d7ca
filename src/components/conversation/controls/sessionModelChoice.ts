/** Finds the model that a conversation shows. */
import type { ModelList, ModelOption } from '@/sync/ops/models';

/** A session without a choice uses its machine's default. One whose model is no longer listed keeps it. */
export function resolveVisibleModelId(
  sessionModelId = 'default',
  { models, defaultModelId }: ModelList,
): string {
  const isListed = (wanted: string) => models.some(({ id }) => id === wanted);
  if (sessionModelId !== 'default' || isListed(sessionModelId)) return sessionModelId;
  return isListed(defaultModelId) ? defaultModelId : (models[0]?.id ?? sessionModelId);
}

/** The record of the visible model. Sessions may name their model as its provider does. */
export function selectedSessionModel(
  visibleId: string,
  sessionModelId: string | undefined,
  { models, defaultModelId }: ModelList,
): ModelOption | undefined {
  return (
    models.find(({ id }) => id === visibleId) ??
    models.find(({ id }) => id === defaultModelId) ??
    (sessionModelId ? models.find(({ chat }) => chat.model === sessionModelId) : undefined)
  );
}
