/** Lays the platform's own catalogue of managed models over the models that a machine lists. */
import { buildVariant, type VariantId } from '@/config/buildVariant';
import { type LlmProfile, LlmProfileSchema } from './llmProfile';

/** A model as the platform serves it. */
export type ManagedModelRow = {
  id: string;
  name: string;
  /** "proxy"; any other leads through the platform's router. */
  transport?: string;
  apiFormat?: string;
  temperature?: number;
  contextWindowTokens?: number;
  isFree?: boolean;
  isDefault?: boolean;
  isCompressModel?: boolean;
  supportsVision?: boolean;
  supportsComputerUse?: boolean;
  thinking?: boolean;
};

/** The catalogue leaves out what the app would otherwise have to make up. */
export type ModelCatalogIssue = {
  kind: 'declared-model-missing';
  edition: VariantId;
  field: string;
  detail: string;
};

export function buildModelOptionFromProxyModel(row: ManagedModelRow, compressModelId?: string): LlmProfile {
  return LlmProfileSchema.parse(fieldsOf(row, compressModelId));
}

/** Managed models that are no longer served are dropped; all others follow the served ones. */
export function mergeModelsWithServerProxyModels(
  models: readonly LlmProfile[],
  served: readonly ManagedModelRow[],
): { models: LlmProfile[]; issues: ModelCatalogIssue[] } {
  if (served.length === 0) return { models: [...models], issues: [] };
  const compressModelId = (served.find((row) => row.isCompressModel) ?? served.find((row) => row.isDefault))
    ?.id;
  const known = new Map(models.map((model) => [model.id, model]));
  const managed = served.map((row) => {
    const fields = fieldsOf(row, compressModelId);
    const old = known.get(fields.id);
    if (!old) return buildModelOptionFromProxyModel(row, compressModelId);
    return {
      ...old,
      ...fields,
      chat: { ...old.chat, ...fields.chat },
      compress: { ...old.compress, ...fields.compress },
    };
  });
  return {
    models: [...managed, ...models.filter(({ isProxy }) => !isProxy)],
    issues: compressModelId === undefined ? [missingCompressModel(served.length)] : [],
  };
}

/** For logs and developers. */
export function describeModelCatalogIssue({ edition, field, detail }: ModelCatalogIssue): string {
  return `edition '${edition}': ${field} is not declared anywhere — expected the served catalog to flag a row (model.isCompressModel / model.isDefault) or editions/${edition}/manifest.json to declare client.defaultModelId; ${detail}. Fix the catalog row or the manifest field: this build does not substitute a compiled model id.`;
}

/** Only what the catalogue knows: a field without a value would wipe that of the machine's own record. */
function fieldsOf(row: ManagedModelRow, compressModelId = row.id) {
  const { id, name, transport, apiFormat, temperature = 0.7, contextWindowTokens } = row;
  const isThinking = row.thinking === true;
  return {
    id: `${transport === 'proxy' ? 'proxy' : 'router'}-${id}`,
    name,
    isProxy: true,
    isFree: row.isFree === true,
    supportsVision: row.supportsVision === true,
    supportsComputerUse: row.supportsComputerUse === true,
    thinking: isThinking,
    apiFormat: apiFormat === 'openai' || apiFormat === 'gemini' ? apiFormat : ('anthropic' as const),
    supportedReasoningEfforts: isThinking ? ['default', 'high', 'max'] : ['default'],
    chat: {
      api_key_masked: '',
      base_url: '',
      model: id,
      temperature,
      max_tokens: 32_000,
      ...(contextWindowTokens === undefined ? {} : { context_window_tokens: contextWindowTokens }),
    },
    compress: {
      api_key_masked: '',
      base_url: '',
      model: compressModelId,
      temperature: 0.3,
      max_tokens: 3200,
    },
  };
}

const missingCompressModel = (rows: number): ModelCatalogIssue => ({
  kind: 'declared-model-missing',
  edition: buildVariant.id,
  field: 'compressModelId',
  detail: `${rows} catalog row(s) served and none declares the compress model`,
});
