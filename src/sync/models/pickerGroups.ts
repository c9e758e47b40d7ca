/** The sections in which a list of models is shown: those of the platform, of the user's subscriptions, of their own keys. */
import { managedModelsVisible, moneySurfaceVisible } from '@/config/storefrontPolicy';
import { t } from '@/text';
import type { LlmProfile } from './llmProfile';
import { isSubscriptionModel, subscriptionVendorId } from './modelFilters';
import { splitPoolTitle } from './teamPoolQuota';

export type ListedModel = LlmProfile & { sourceType?: string };

export type ModelSection<Model extends ListedModel = ListedModel> = {
  key: string;
  title: string;
  models: Model[];
  /** Named by whoever manages the models. These always start open. */
  isPool?: boolean;
};

/** Longer ones start closed. */
const OPEN_SECTION_MODELS = 6;

const SUBSCRIPTION_TITLES = new Map([
  ['claude', 'Claude'],
  ['codex', 'Codex'],
  ['antigravity', 'Antigravity'],
  ['gemini', 'Gemini'],
]);

export function isFreeModel({ isFree, chat }: ListedModel): boolean {
  return isFree === true || chat.model.includes(':free');
}

/** Sections appear in this order; within a kind, groups stand in the order of their first models. */
export function modelSections<Model extends ListedModel>(models: readonly Model[]): ModelSection<Model>[] {
  const free: ModelSection<Model> = { key: 'free', title: t('i18nSettings.freeModels'), models: [] };
  const paidTitle = moneySurfaceVisible()
    ? t('i18nSettings.builtInModelsUsesBalance')
    : t('i18nSettings.builtInModelsUsesQuota');
  const paid: ModelSection<Model> = { key: 'paid', title: paidTitle, models: [] };
  const pools = new Map<string, ModelSection<Model>>();
  const subscriptions = new Map<string, ModelSection<Model>>();
  const own = new Map<string, ModelSection<Model>>();

  const into = (sections: typeof own, key: string, title: string, isPool?: boolean) => {
    const section = sections.get(key) ?? { key, title, isPool, models: [] };
    sections.set(key, section);
    return section;
  };
  const sectionOf = (model: Model) => {
    const group = textOf(model.pickerGroup);
    if (isSubscriptionModel(model)) {
      const vendor = subscriptionVendorId(model) ?? 'other';
      const name = textOf(model.subscriptionVendorTitle) || (SUBSCRIPTION_TITLES.get(vendor) ?? vendor);
      const title = t('i18nSettings.subscriptionVendor', { vendor: name });
      return into(subscriptions, `subscription:${vendor}`, title);
    }
    if ((model.sourceType ?? (model.isProxy ? 'managed' : 'byok')) !== 'managed') {
      return into(own, group ? `custom:${group}` : 'default', group || t('i18nOther.byokModels'));
    }
    if (!managedModelsVisible()) return null;
    if (!group) return isFreeModel(model) ? free : paid;
    const name = splitPoolTitle(group).title;
    return into(pools, `managed:${name}`, name, true);
  };

  for (const model of models) sectionOf(model)?.models.push(model);
  return [free, paid, ...pools.values(), ...subscriptions.values(), ...own.values()].filter(
    (section) => section.models.length > 0,
  );
}

export function startsOpen({ models, isPool }: ModelSection, selectedId: string | undefined): boolean {
  return !!isPool || models.length <= OPEN_SECTION_MODELS || models.some(({ id }) => id === selectedId);
}

const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
