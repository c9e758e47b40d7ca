/** What the composer's chips and status row show about the conversation's model. */
import { managedModelsVisible } from '@/config/storefrontPolicy';
import type { LlmProfile } from '@/sync/models/llmProfile';
import { hasManagedRoute, modelButtonText } from '@/sync/models/modelLabel';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { t } from '@/text';
import type { AgentProps } from './agentInputTypes';

/** The vendors whose subscription pays for a model, by the first part of the model's id. */
const SUBSCRIPTION_VENDORS = new Map<string, 'claude' | 'codex'>([
  ['sub-claude', 'claude'],
  ['sub-codex', 'codex'],
]);

const chosen = (id: string | null | undefined) => (id && id !== 'default' ? id : undefined);

export function composerModel(
  {
    llmProfiles: models = [],
    selectedLlmProfileId: selectedId,
    llmDefaultProfileId: defaultId,
    runtimeEffortLevels = [],
  }: AgentProps,
  metadata?: Metadata | null,
) {
  const wantedId = chosen(selectedId) ?? (defaultId || undefined);
  const model =
    models.find(({ id }) => id === wantedId) ??
    models.find(({ id }) => id === selectedId) ??
    (wantedId ? models.find(({ chat }) => chat.model === wantedId) : undefined);
  return {
    label: modelLabel(model, wantedId ?? selectedId, models),
    effortLevels:
      runtimeEffortLevels.length > 0 ? runtimeEffortLevels : (model?.supportedReasoningEfforts ?? []),
    quota: quotaOf(model, wantedId, metadata),
  };
}

function modelLabel(
  model: LlmProfile | undefined,
  wantedId: string | null | undefined,
  models: readonly LlmProfile[],
): string {
  if (!model && !managedModelsVisible()) return t('i18nSession.model');
  return model?.name || modelButtonText(model?.id ?? wantedId, models);
}

/** The props of `QuotaPopover`, or null if there is nothing to show. */
function quotaOf(
  model: LlmProfile | undefined,
  wantedId: string | undefined,
  metadata: Metadata | null | undefined,
) {
  const sessionModelId = metadata?.proxyModelId || metadata?.modelId;
  const modelQuotaSummary = model?.quotaSummary?.trim() || null;
  const showNorvoBalance =
    isOwnVendor(metadata) && isManagedProxyModel(sessionModelId || model?.id, model?.isProxy);
  const preferredVendor =
    subscriptionVendorForModel(model?.id) ??
    subscriptionVendorForModel(wantedId) ??
    subscriptionVendorForModel(sessionModelId);
  if (!modelQuotaSummary && !showNorvoBalance && !preferredVendor) return null;
  return {
    machineId: metadata?.machineId ?? null,
    showNorvoBalance,
    showVendorQuota: !!preferredVendor || showNorvoBalance,
    preferredVendor,
    modelQuotaSummary,
    currentModelId: model?.id ?? wantedId ?? sessionModelId ?? null,
    modelPickerGroup: model?.pickerGroup ?? null,
  };
}

export function isManagedProxyModel(id: string | null | undefined, isProxy?: boolean): boolean {
  return isProxy === true || (!!id && hasManagedRoute(id));
}

export function subscriptionVendorForModel(id: string | null | undefined): 'claude' | 'codex' | null {
  return SUBSCRIPTION_VENDORS.get(id?.split(':', 1)[0] ?? '') ?? null;
}

/** Sessions of older machines have no vendor, and use the platform's own agent. */
function isOwnVendor(metadata: Metadata | null | undefined): boolean {
  const names = [metadata?.vendor, metadata?.flavor].map((name) => name?.trim().toLowerCase());
  return names.includes('norvo') || names.every((name) => !name);
}
