/** The sections in which a list of models is shown: those of the platform, of the user's subscriptions, of their own keys. */
import { managedModelsVisible, moneySurfaceVisible } from '@/config/storefrontPolicy';
import { t } from '@/text';
import type { LlmProfile } from './llmProfile';
import { isSubscriptionModel, subscriptionVendorId } from './modelFilters';
import { vendorQuotaSummary } from './quotaTexts';
import { poolDetails, splitPoolTitle, tenantPoolQuota } from './teamPoolQuota';
import { startsCollapsed } from './usageRows';
import { quotaOfVendor, type VendorQuotas } from './vendorQuota';

export type ListedModel = LlmProfile & { sourceType?: string };

export type ModelSection<Model extends ListedModel = ListedModel> = {
  key: string;
  /** "pool" is named by whoever manages the models, and "own" holds the user's keys. */
  kind: 'free' | 'paid' | 'pool' | 'subscription' | 'own';
  title: string;
  models: Model[];
  /** A pool's name as declared, which may end with its quota. */
  declaredTitle?: string;
  /** The vendor whose quota the machine reads for these models. */
  quotaVendor?: string;
};

/** What the user has folded and unfolded, by the sections' keys, and what was chosen then. */
export type SectionFolds = { selectedId: string | undefined; folded: ReadonlyMap<string, boolean> };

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
  const sections: Record<ModelSection['kind'], Map<string, ModelSection<Model>>> = {
    free: new Map(),
    paid: new Map(),
    pool: new Map(),
    subscription: new Map(),
    own: new Map(),
  };
  for (const model of models) {
    const section = sectionOf(model);
    if (!section) continue;
    const ofKind = sections[section.kind];
    const known = ofKind.get(section.key) ?? { ...section, models: [] };
    ofKind.set(section.key, known);
    known.models.push(model);
    known.quotaVendor ??= section.quotaVendor;
  }
  return Object.values(sections).flatMap((ofKind) => [...ofKind.values()]);
}

/** Null where nothing is known of a quota. A subscription always has one, which may still have to be read. */
export function sectionQuota(
  { kind, declaredTitle = '', quotaVendor, models }: ModelSection,
  quotas: VendorQuotas,
  neutralColor: string,
): { text: string; color: string } | null {
  if (kind === 'pool') {
    const summaries = models.map(({ quotaSummary }) => quotaSummary);
    return tenantPoolQuota(poolDetails(declaredTitle, summaries));
  }
  return quotaVendor ? vendorQuotaSummary(quotaOfVendor(quotas, quotaVendor), neutralColor) : null;
}

/**
 * Long sections start folded, unless they hold the chosen model. What is chosen later unfolds a section of the platform's
 * models once, and one of the user's keys for as long as it is chosen. Gives `before` when nothing changes.
 * @param before null when the list is first shown
 */
export function followSections(
  before: SectionFolds | null,
  sections: readonly ModelSection[],
  selectedId: string | undefined,
): SectionFolds {
  // These two are decided at the beginning, even if their models come later.
  const folded = new Map(before?.folded ?? [['free', false] as const, ['paid', false] as const]);
  const hasMoved = before?.selectedId !== selectedId;
  let hasChanged = !before || hasMoved;
  for (const { key, kind, models } of sections) {
    const holdsChoice = models.some(({ id }) => id === selectedId);
    const isFolded = folded.get(key);
    const unfolds = holdsChoice && (kind === 'own' || (hasMoved && (kind === 'free' || kind === 'paid')));
    const next =
      !before || isFolded === undefined
        ? kind !== 'pool' && startsCollapsed(models.length, holdsChoice)
        : isFolded && !unfolds;
    if (next === isFolded) continue;
    folded.set(key, next);
    hasChanged = true;
  }
  return before && !hasChanged ? before : { selectedId, folded };
}

/** Null for a model that this build doesn't show. */
function sectionOf(model: ListedModel): Omit<ModelSection, 'models'> | null {
  const group = textOf(model.pickerGroup);
  if (isSubscriptionModel(model)) {
    const vendor = subscriptionVendorId(model) ?? 'other';
    const name = textOf(model.subscriptionVendorTitle) || (SUBSCRIPTION_TITLES.get(vendor) ?? vendor);
    const title = t('i18nSettings.subscriptionVendor', { vendor: name });
    return { kind: 'subscription', key: `subscription:${vendor}`, title, quotaVendor: vendor };
  }
  if ((model.sourceType ?? (model.isProxy ? 'managed' : 'byok')) !== 'managed') {
    return {
      kind: 'own',
      key: group ? `custom:${group}` : 'default',
      title: group || t('i18nOther.byokModels'),
      quotaVendor: textOf(model.quotaVendor) || undefined,
    };
  }
  if (!managedModelsVisible()) return null;
  if (group) {
    const { title } = splitPoolTitle(group);
    return { kind: 'pool', key: `managed:${title}`, title, declaredTitle: group };
  }
  if (isFreeModel(model)) return { kind: 'free', key: 'free', title: t('i18nSettings.freeModels') };
  const title = moneySurfaceVisible()
    ? t('i18nSettings.builtInModelsUsesBalance')
    : t('i18nSettings.builtInModelsUsesQuota');
  return { kind: 'paid', key: 'paid', title };
}

const textOf = (value: string | undefined) => value?.trim() ?? '';
