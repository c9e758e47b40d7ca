/** Which model a conversation is shown with. */
import type { ModelList, ModelOption } from '@/sync/ops/models';

/** A session that chose none has its machine's default. One that its machine no longer lists keeps its own. */
export function resolveVisibleModelId(
  sessionModelId = 'default',
  { models, defaultModelId }: ModelList,
): string {
  const isListed = (wanted: string) => models.some(({ id }) => id === wanted);
  if (sessionModelId !== 'default' || isListed(sessionModelId)) return sessionModelId;
  return isListed(defaultModelId) ? defaultModelId : (models[0]?.id ?? sessionModelId);
}

/** What the model of that id can do. Sessions may name their model as its provider does. */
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
