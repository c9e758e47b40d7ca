/** Profiles with the user's own keys form groups, in each of which one model summarises long conversations for all. */
import { trimTrailingSlashes } from '../server/endpointPolicy';
import type { LlmProfile, LlmProfileInput } from './llmProfile';

/** Profiles with the same key belong to one source. */
export function byokSourceGroupKey({
  pickerGroup,
  apiFormat = 'anthropic',
  chat,
}: Pick<LlmProfile, 'pickerGroup' | 'apiFormat' | 'chat'>): string {
  const group = pickerGroup?.trim();
  return group ? `group:${group}` : `endpoint:${apiFormat}:${trimTrailingSlashes(chat.base_url.trim())}`;
}

export function defaultGroupCompressModelId(
  modelIds: readonly string[],
  preferredId?: string,
): string | null {
  return modelIds.find((id) => id === preferredId) ?? modelIds[0] ?? null;
}

/** Marks exactly one profile, also where several have the model. A profile that is alone needs no mark. */
export function declareGroupCompressModel(
  profiles: readonly LlmProfileInput[],
  compressModelId?: string,
): LlmProfileInput[] {
  if (profiles.length < 2) return [...profiles];
  const marked = Math.max(
    profiles.findIndex(({ chat }) => chat.model === compressModelId),
    0,
  );
  return profiles.map((profile, index) => ({ ...profile, is_compress_model: index === marked }));
}
