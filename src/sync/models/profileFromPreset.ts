/** Builds the record that saves a profile from a provider, a key and the models that the user chose. */
import { defaultEndpointLimits, type LlmProfileInput } from './llmProfile';
import { getPresetOrFetchedModel } from './providerPresets';
import type { LlmPresetModel, LlmProviderPreset } from './providerPresetTable';

export type ProfileChoice = {
  id: string;
  /** A blank name leaves the word to the provider and the model. */
  name?: string;
  provider: LlmProviderPreset;
  apiKey: string;
  chatModelId?: string;
  compressModelId?: string;
  fetchedModels?: readonly LlmPresetModel[];
};

/**
 * The name shown is the model's own, else its id, else the id asked for; the provider's name
 * stands alone when all three are empty. An unlisted `gone` at `openai` gives "OpenAI · GPT-5.1",
 * since the lookup then yields the first model.
 */
export function getDefaultLlmProfileName(
  provider: LlmProviderPreset,
  modelId?: string,
  fetchedModels?: readonly LlmPresetModel[],
): string {
  const model = getPresetOrFetchedModel(provider, modelId || provider.defaultModelId, fetchedModels);
  const name = model.name || model.id || modelId;
  return name ? `${provider.name} · ${name}` : provider.name;
}

export function buildLlmProfileFromPreset({
  id,
  name,
  provider,
  apiKey,
  chatModelId,
  compressModelId,
  fetchedModels,
}: ProfileChoice): LlmProfileInput {
  // Only an empty id leads to the provider's default. An unlisted one leads to the first model in
  // the preset, so `gone` at `anthropic` becomes Claude Opus 4.1 and not the default Sonnet 4; a
  // custom gateway keeps the id as typed.
  const chat = getPresetOrFetchedModel(provider, chatModelId || provider.defaultModelId, fetchedModels);
  const compress = getPresetOrFetchedModel(
    provider,
    compressModelId || provider.compressModelId,
    fetchedModels,
  );
  // The chat model alone decides this flag, which also goes into the limits from which the
  // compress endpoint takes its temperature and its fallback for `max_tokens`.
  const isThinking = chat.thinking === true;
  const endpoint = { api_key: apiKey, base_url: provider.baseUrl };
  const limits = defaultEndpointLimits({ thinking: isThinking });
  return {
    id,
    name: name?.trim() || getDefaultLlmProfileName(provider, chat.id, fetchedModels),
    chat: {
      ...endpoint,
      model: chat.id,
      temperature: limits.chat.temperature,
      max_tokens: chat.maxOutputTokens ?? limits.chat.max_tokens,
      context_window_tokens: chat.contextWindowTokens,
    },
    compress: {
      ...endpoint,
      model: compress.id,
      temperature: limits.compress.temperature,
      max_tokens: compress.maxOutputTokens ?? limits.compress.max_tokens,
      context_window_tokens: compress.contextWindowTokens,
    },
    supports_vision: chat.supportsVision === true,
    supports_computer_use: false,
    supports_function_calling: chat.supportsFunctionCalling !== false,
    supports_image_output: chat.supportsImageOutput === true,
    thinking: isThinking,
    api_format: provider.apiFormat,
  };
}
