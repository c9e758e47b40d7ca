/** What provider presets and their models are called in the interface's language. */
import { t } from '@/text';
import { isCustomLlmProviderPreset } from './providerPresets';
import {
  BUILTIN_LLM_PROVIDER_PRESETS,
  CUSTOM_LLM_PROVIDER_PRESET_ID,
  type LlmPresetModel,
  type LlmProviderPreset,
} from './providerPresetTable';

const DESCRIPTIONS = new Map([
  ['deepseek', () => t('i18nFinal.providerDeepseek')],
  ['openai', () => t('i18nFinal.providerOpenai')],
  ['anthropic', () => t('i18nFinal.providerAnthropic')],
  ['gemini', () => t('i18nFinal.providerGemini')],
  ['openrouter', () => t('i18nFinal.providerOpenrouter')],
  ['dashscope', () => t('i18nFinal.providerDashscope')],
  ['glm', () => t('i18nFinal.providerGlm')],
  ['kimi', () => t('i18nFinal.providerKimi')],
  ['minimax', () => t('i18nFinal.providerMinimax')],
  ['xai', () => t('i18nFinal.providerXai')],
  [CUSTOM_LLM_PROVIDER_PRESET_ID, () => t('i18nFinal.customProviderHint')],
]);

export function llmProviderName({ id, name }: Pick<LlmProviderPreset, 'id' | 'name'>): string {
  return isCustomLlmProviderPreset(id) ? t('i18nFinal.customProvider') : name;
}

/** A description that a machine wrote itself is shown as it stands. */
export function llmProviderDescription({
  id,
  description,
}: Pick<LlmProviderPreset, 'id' | 'description'>): string {
  const isOurs =
    isCustomLlmProviderPreset(id) ||
    BUILTIN_LLM_PROVIDER_PRESETS.some((preset) => preset.id === id && preset.description === description);
  return (isOurs && DESCRIPTIONS.get(id)?.()) || description;
}

/** A custom gateway has a model without an id until its models are fetched. */
export function llmPresetModelName(
  { id: presetId }: Pick<LlmProviderPreset, 'id'>,
  { id, name }: Pick<LlmPresetModel, 'id' | 'name'>,
): string {
  return isCustomLlmProviderPreset(presetId) && !id ? t('i18nFinal.modelPending') : name;
}
