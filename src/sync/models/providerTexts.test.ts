/*
 * Checks which texts of a provider come from the translations and which are shown as declared,
 * using the built-in presets, altered copies of them and the custom gateway.
 */
import { expect, test } from 'vitest';
import { t } from '@/text';
import { BUILTIN_LLM_PROVIDER_PRESETS, CUSTOM_LLM_PROVIDER_PRESET } from './providerPresetTable';
import { llmPresetModelName, llmProviderDescription, llmProviderName } from './providerTexts';

test('descriptions are translated, unless a machine wrote its own', () => {
  for (const preset of BUILTIN_LLM_PROVIDER_PRESETS) {
    expect(llmProviderDescription(preset)).not.toBe(preset.description);
    // The id is still a built-in one, so the changed description alone must keep the translation
    // away.
    expect(llmProviderDescription({ ...preset, description: 'Ours' })).toBe('Ours');
  }
  expect(llmProviderDescription({ id: 'lab', description: 'Ours' })).toBe('Ours');
});

test('the custom gateway has texts of its own, and a placeholder until its models are fetched', () => {
  const custom = CUSTOM_LLM_PROVIDER_PRESET;
  expect(llmProviderName(custom)).toBe(t('i18nFinal.customProvider'));
  expect(llmProviderDescription(custom)).toBe(t('i18nFinal.customProviderHint'));
  // The placeholder is known by its empty id, not by its name.
  expect(llmPresetModelName(custom, custom.models[0])).toBe(t('i18nFinal.modelPending'));
  expect(llmPresetModelName(custom, { id: 'x', name: 'X' })).toBe('X');
});
