/** The provider presets in force: those that a machine declared, else the built-in ones. */
import {
  BUILTIN_LLM_PROVIDER_PRESETS,
  CUSTOM_LLM_PROVIDER_PRESET,
  CUSTOM_LLM_PROVIDER_PRESET_ID,
  type LlmPresetModel,
  type LlmProviderPreset,
  ProviderPresetSchema,
} from './providerPresetTable';

let inForce = withCustomGateway(BUILTIN_LLM_PROVIDER_PRESETS);

/** One of them is always the custom gateway. */
export function getLlmProviderPresets(): readonly LlmProviderPreset[] {
  return inForce;
}

/** The last usable declaration holds for every machine; one without a usable entry changes nothing. */
export function setDeclaredLlmProviderPresets(declared: unknown): void {
  if (!Array.isArray(declared)) return;
  const usable = declared.flatMap((preset: unknown) => ProviderPresetSchema.safeParse(preset).data ?? []);
  if (usable.length > 0) inForce = withCustomGateway(usable);
}

export function isCustomLlmProviderPreset(id: string): boolean {
  return id === CUSTOM_LLM_PROVIDER_PRESET_ID;
}

/** An unknown id gets the first provider that is no custom gateway. */
export function getLlmProviderPreset(id: string): LlmProviderPreset {
  return (
    inForce.find((preset) => preset.id === id) ??
    inForce.find((preset) => !isCustomLlmProviderPreset(preset.id)) ??
    CUSTOM_LLM_PROVIDER_PRESET
  );
}

/** The provider from whose preset the profile may have been built, by its endpoint. */
export function findLlmProviderPresetByProfile({
  chat,
  api_format,
}: {
  chat: { base_url: string };
  api_format: string;
}): LlmProviderPreset | null {
  return (
    inForce.find(
      ({ id, baseUrl, apiFormat }) =>
        !isCustomLlmProviderPreset(id) && baseUrl === chat.base_url && apiFormat === api_format,
    ) ?? null
  );
}

/**
 * Always finds a model. One that was fetched from the endpoint counts before the preset's own, and a custom gateway may
 * have models that nobody listed.
 */
export function getPresetOrFetchedModel(
  { id: presetId, models }: LlmProviderPreset,
  modelId: string,
  fetched: readonly LlmPresetModel[] = [],
): LlmPresetModel {
  const listed = [...fetched, ...models].find(({ id }) => id === modelId);
  if (listed) return listed;
  return isCustomLlmProviderPreset(presetId) && modelId ? { id: modelId, name: modelId } : models[0];
}

function withCustomGateway(presets: readonly LlmProviderPreset[]): readonly LlmProviderPreset[] {
  const hasOwn = presets.some(({ id }) => isCustomLlmProviderPreset(id));
  return hasOwn ? presets : [...presets, CUSTOM_LLM_PROVIDER_PRESET];
}
