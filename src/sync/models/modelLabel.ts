/** What a model is called where the user chooses it. Machines, sessions and providers write one model's id differently. */
import { t } from '@/text';

type NamedModel = { id: string; name: string; chat: { model: string } };

/** Ids of models that the platform manages begin with the route by which they are reached. */
const ROUTE_PREFIX = /^(?:proxy|router)-/;

export function hasManagedRoute(modelId: string): boolean {
  return ROUTE_PREFIX.test(modelId);
}

/**
 * Finds the model by its own id, by its id on any route, and by the name that its provider has for it. A model without
 * a name leaves the word to the next of these ways, in the end to the id itself.
 */
export function modelDisplayName(
  modelId: string | null | undefined,
  models: readonly NamedModel[] | null | undefined,
): string | null {
  const id = modelId?.trim();
  if (!id) return null;
  const plainId = id.replace(ROUTE_PREFIX, '');
  const matches = [
    models?.find((model) => model.id === id),
    models?.find((model) => model.id.replace(ROUTE_PREFIX, '') === plainId),
    models?.find(({ chat }) => [id, plainId].includes(chat.model.trim())),
  ];
  return matches.find((model) => model?.name.trim())?.name.trim() ?? id;
}

/** Without a list of models there is nothing to choose, and so no choice to name. */
export function modelButtonText(
  modelId: string | null | undefined,
  models: readonly NamedModel[] | null | undefined,
  fallback = t('i18nOther.model'),
): string {
  const name = models?.length ? modelDisplayName(modelId, models) : null;
  return name && name !== 'default' ? name : fallback;
}
