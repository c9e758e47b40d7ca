/** Describes the models that a persona's computer uses besides that of the conversation. */
import type { LlmProfile } from '@/sync/models/llmProfile';
import type { MediaBackendInfo } from '@/sync/models/modelBackends';
import { subscriptionVendorId } from '@/sync/models/modelFilters';
import type { ProfileList } from '@/sync/ops/models';
import { t } from '@/text';

export type Lane = { title: string; value: string; detail: string };

type Catalogue = Pick<ProfileList, 'profiles' | 'subscriptionCompress'>;

export function wobbaAuxiliaryLane(model: LlmProfile | undefined, catalogue: Catalogue | undefined): Lane {
  const title = t('i18nFinal.auxiliaryModel');
  if (!model) {
    return { title, value: t('i18nFinal.mediaUnavailable'), detail: t('i18nFinal.auxiliaryMissing') };
  }
  const name = model.compress.model || model.chat.model;
  const listed = catalogue?.profiles.find(({ id, chat }) => id === model.id && chat.model === name);
  const value = `${(listed ?? model).name} · ${name || t('i18nFinal.notSet')}`;
  return { title, value, detail: auxiliaryDetail(model, catalogue) };
}

export function wobbaMediaLane(title: string, backend: MediaBackendInfo | undefined): Lane {
  if (!backend) {
    return { title, value: t('i18nFinal.mediaUnavailable'), detail: t('i18nFinal.mediaInfoMissing') };
  }
  const { selected, candidates } = backend;
  if (!selected) {
    const detail = candidates.length > 0 ? t('i18nFinal.mediaAutomaticHint') : t('i18nFinal.mediaNoModels');
    return { title, value: t('i18nFinal.mediaAutomatic'), detail };
  }
  const chosen = candidates.find(({ key }) => key === selected);
  const remark = chosen
    ? chosen.available
      ? t('i18nFinal.sharedWobbaHint')
      : t('i18nFinal.selectedUnavailableHint')
    : t('i18nFinal.selectedMissingHint');
  return {
    title,
    value: chosen ? chosen.label : t('i18nFinal.mediaSelectedUnavailable'),
    detail: t('i18nFinal.computerShared', { detail: remark }),
  };
}

export function wobbaDeclaredCapabilities(model: LlmProfile | undefined): string {
  if (!model) return t('i18nFinal.capabilitiesMissing');
  const labels = [
    model.supportsVision && t('i18nFinal.conversationImages'),
    model.supportsComputerUse && t('i18nFinal.computerVision'),
    model.supportsImageOutput && t('i18nFinal.conversationImageOutput'),
  ].filter((label) => typeof label === 'string');
  return labels.length > 0
    ? t('i18nFinal.declaredCapabilities', { labels: t('common.list', { labels }) })
    : t('i18nFinal.separateMediaModels');
}

function auxiliaryDetail(model: LlmProfile, catalogue: Catalogue | undefined): string {
  const vendor = subscriptionVendorId(model);
  if (!vendor) {
    const ownService = model.compress.base_url;
    const isSeparate = ownService !== '' && ownService !== model.chat.base_url;
    return t('i18nFinal.conversationConfiguration', {
      detail: isSeparate ? t('i18nFinal.separateAuxiliary') : '',
    });
  }
  const shared = new Map(Object.entries(catalogue?.subscriptionCompress ?? {})).get(vendor);
  if (!shared) return t('i18nFinal.subscriptionSettings');
  const isUnconfirmed = !!shared.selected && !shared.candidates.includes(shared.selected);
  return t('i18nFinal.subscriptionShared', {
    detail: isUnconfirmed ? t('i18nFinal.subscriptionUnconfirmed') : t('i18nFinal.subscriptionAffectsOthers'),
  });
}
