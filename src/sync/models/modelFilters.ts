/** Which of a machine's models this build and this user are offered, and which of them it prefers. */
import { buildVariant, type VariantManifest } from '@/config/buildVariant';
import type { LlmProfile } from './llmProfile';

type ModelKind = Pick<LlmProfile, 'id' | 'isProxy' | 'isSubscription'>;

export function isSubscriptionModel({
  id,
  isSubscription,
}: Pick<ModelKind, 'id' | 'isSubscription'>): boolean {
  return isSubscription || id.startsWith('sub-');
}

/** Ids of subscription models begin with "sub-", their vendor and a colon. */
export function subscriptionVendorId(model: Pick<ModelKind, 'id' | 'isSubscription'>): string | null {
  const [, vendor = ''] = /^sub-([^:]*)/.exec(model.id) ?? [];
  return (isSubscriptionModel(model) && vendor) || null;
}

export function filterProxyModelsForAuth<T extends ModelKind>(
  models: readonly T[],
  mayOfferManaged: boolean,
): T[] {
  return models.filter((model) => mayOfferManaged || !model.isProxy || isSubscriptionModel(model));
}

/** A variant with locked models leaves only those, and only at the vendor it names. */
export function filterModelsForBuildVariant<T extends Pick<LlmProfile, 'id' | 'isProxy' | 'chat'>>(
  models: readonly T[],
  { lockedModelIds, lockedModelBaseUrlFragment }: VariantManifest = buildVariant,
): T[] {
  return models.filter(
    ({ id, isProxy, chat }) =>
      !lockedModelIds ||
      (!isProxy &&
        lockedModelIds.has(comparable(id)) &&
        lockedModelIds.has(comparable(chat.model)) &&
        comparable(chat.base_url).includes(lockedModelBaseUrlFragment ?? '')),
  );
}

/** Empty when there is no model. */
export function preferredNorvoDefaultModelId(
  models: readonly { id: string }[],
  fallbackId: string,
  { defaultModelId }: VariantManifest = buildVariant,
): string {
  const wanted = defaultModelId ?? fallbackId;
  return (models.find(({ id }) => id === wanted) ?? models[0])?.id ?? '';
}

function comparable(text: string): string {
  return text.trim().toLowerCase();
}
