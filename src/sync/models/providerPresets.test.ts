/*
 * Checks the preset table, the presets in force and the profiles built from them as one chain,
 * from a machine's raw declaration to the record to be saved. The declared presets live in a
 * variable of the `providerPresets` module, so the modules under test are loaded afresh before
 * each test and reached through variables. Only the table is imported statically, as it holds no
 * state that changes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { BUILTIN_LLM_PROVIDER_PRESETS, ProviderPresetSchema } from './providerPresetTable';

let presets: typeof import('./providerPresets');
let buildLlmProfileFromPreset: typeof import('./profileFromPreset').buildLlmProfileFromPreset;

// What a machine declares stays in force for the rest of the run.
beforeEach(async () => {
  vi.resetModules();
  presets = await import('./providerPresets');
  // Must come after the reset, and with no other reset in between, so that the builder shares its
  // `providerPresets` instance with `presets`.
  ({ buildLlmProfileFromPreset } = await import('./profileFromPreset'));
});

/**
 * The smallest useful declaration: it gives neither default models nor a format, and `y` has no
 * name.
 */
const lab = { id: 'lab', baseUrl: 'https://lab', models: [{ id: 'x', name: 'X' }, { id: 'y' }] };
const idsInForce = () => presets.getLlmProviderPresets().map(({ id }) => id);

test('the built-in providers choose models that they have, and a machine could have declared them', () => {
  for (const preset of BUILTIN_LLM_PROVIDER_PRESETS) {
    expect(ProviderPresetSchema.parse(preset)).toEqual(preset);
    const ids = preset.models.map(({ id }) => id);
    expect(ids).toContain(preset.defaultModelId);
    expect(ids).toContain(preset.compressModelId);
  }
  // Ten built-in providers and the custom gateway, which is appended last.
  expect(idsInForce()).toHaveLength(11);
  expect(idsInForce().at(-1)).toBe('custom');
});

test('what a machine declares replaces the built-in ones, unless none of it can be used', () => {
  // The first three entries each lack something required and vanish. The fourth survives with one
  // of its three models.
  presets.setDeclaredLlmProviderPresets([
    { ...lab, id: '' },
    { ...lab, baseUrl: undefined },
    { ...lab, models: [] },
    { ...lab, models: ['x', { name: 'X' }, { id: 'x' }] },
    { ...lab, id: 'other', compressModelId: 'y', apiFormat: 'gemini', catalogDialect: 'other' },
  ]);
  const declared = presets.getLlmProviderPresets();
  expect(declared).toMatchObject([
    {
      id: 'lab',
      apiKeyLabel: 'API Key',
      apiFormat: 'anthropic',
      defaultModelId: 'x',
      compressModelId: 'x',
      models: [{ id: 'x', name: '' }],
    },
    {
      id: 'other',
      apiFormat: 'gemini',
      defaultModelId: 'x',
      compressModelId: 'y',
      catalogDialect: undefined,
    },
    { id: 'custom', baseUrl: '' },
  ]);
  for (const useless of [undefined, 'lab', [], [{ id: 'lab' }]])
    presets.setDeclaredLlmProviderPresets(useless);
  // `toBe` compares identity: a useless declaration must leave the very same array in force.
  expect(presets.getLlmProviderPresets()).toBe(declared);
  presets.setDeclaredLlmProviderPresets([{ ...lab, id: 'custom' }, lab]);
  expect(idsInForce()).toEqual(['custom', 'lab']);
  // `custom` comes first in the list here, yet the substitute for an unknown id is `lab`.
  expect(presets.getLlmProviderPreset('gone').id).toBe('lab');
});

test('a profile is recognised by the endpoint of its provider', () => {
  const find = (base_url: string, api_format: 'openai' | 'anthropic') =>
    presets.findLlmProviderPresetByProfile({ chat: { base_url }, api_format })?.id;
  expect(find('https://api.openai.com/v1', 'openai')).toBe('openai');
  expect(find('https://api.openai.com/v1', 'anthropic')).toBeUndefined();
  // The gateway in force has just this empty URL and this format, so only its exclusion by id
  // prevents a match.
  expect(find('', 'openai')).toBeUndefined();
});

const endpoint = (
  model: string,
  temperature: number,
  max_tokens: number,
  context_window_tokens?: number,
) => ({
  model,
  temperature,
  max_tokens,
  context_window_tokens,
});

// The expected limits show both sources: 393,216 comes from the preset's model, while 32,000, 8192
// and 4096 are defaults.
test.each([
  [
    'deepseek',
    { name: ' ' },
    {
      name: 'DeepSeek · DeepSeek V4.1 Flash',
      chat: endpoint('deepseek-flash', 1, 393_216, 1_000_000),
      compress: endpoint('deepseek-flash', 0.3, 393_216, 1_000_000),
      supports_vision: true,
      thinking: true,
    },
  ],
  [
    'anthropic',
    { name: ' Mine ' },
    {
      name: 'Mine',
      chat: endpoint('claude-sonnet-4-20250514', 1, 32_000, 200_000),
      compress: endpoint('claude-3-5-haiku-20241022', 0.3, 4096, 200_000),
    },
  ],
  ['openai', { chatModelId: 'gone' }, { name: 'OpenAI · GPT-5.1', chat: { model: 'gpt-5.1' } }],
  [
    'deepseek',
    { chatModelId: 'new', fetchedModels: [{ id: 'new', name: 'New' }] },
    { name: 'DeepSeek · New', chat: endpoint('new', 0.7, 8192), supports_vision: false, thinking: false },
  ],
  [
    'custom',
    { chatModelId: 'own' },
    {
      name: '自定义 / 中转站 · own',
      chat: endpoint('own', 0.7, 8192),
      supports_function_calling: true,
      api_format: 'openai',
    },
  ],
])('a profile built from %s with %o', (providerId, choice, expected) => {
  const provider = presets.getLlmProviderPreset(providerId);
  const profile = buildLlmProfileFromPreset({ id: 'p', provider, apiKey: 'key', ...choice });
  expect(profile).toMatchObject({ id: 'p', ...expected });
  const { chat, compress } = profile;
  expect([chat.api_key, compress.api_key, chat.base_url]).toEqual(['key', 'key', provider.baseUrl]);
});
