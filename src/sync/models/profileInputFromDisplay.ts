/** Turns a listed profile into the record that saves it. Its keys stay empty, so the machine keeps those it has. */
import { type LlmProfile, type LlmProfileInput, LlmProfileSchema } from './llmProfile';

export function profileInputFromDisplay(profile: LlmProfile): LlmProfileInput {
  return {
    ...newerSettings(profile),
    id: profile.id,
    name: profile.name,
    chat: endpointInput(profile.chat),
    compress: endpointInput(profile.compress),
    supports_vision: profile.supportsVision === true,
    supports_computer_use: profile.supportsComputerUse === true,
    thinking: profile.thinking,
    supports_function_calling: profile.supportsFunctionCalling !== false,
    supports_image_output: profile.supportsImageOutput === true,
    api_format: profile.apiFormat ?? 'anthropic',
    picker_group: profile.pickerGroup ?? null,
    is_compress_model: profile.isCompressModel,
    compaction_threshold_fraction: profile.compactionThresholdFraction ?? null,
  };
}

/**
 * A save replaces the whole profile, so what a newer machine keeps in it must go back. Listings name fields in camel
 * case, and saved records in snake case.
 */
function newerSettings(profile: LlmProfile): Record<string, unknown> {
  const isKnown = (name: string) => Object.hasOwn(LlmProfileSchema.shape, name) || name === 'sourceType';
  return Object.fromEntries(
    Object.entries(profile)
      .filter(([name]) => !isKnown(name))
      .map(([name, value]) => [name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`), value]),
  );
}

function endpointInput({ api_key_masked: _, ...endpoint }: LlmProfile['chat']): LlmProfileInput['chat'] {
  return { ...endpoint, api_key: '' };
}
