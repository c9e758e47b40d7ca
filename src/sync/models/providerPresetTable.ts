/** The providers for which the user can build profiles with keys of their own, and how a machine declares others. */
import { z } from 'zod';
import { lenient, listOf, optionalFlag, optionalNumber } from '@/utils/lenient';

/**
 * A missing value or one of another type becomes an empty string instead of failing the parse, so
 * a bad label never costs the whole preset. Later code reads the empty string as "not given" and
 * falls back with `||`, as for a model's name or the default model ids.
 */
const text = z.string().catch('');

/**
 * A usable `id` is what an entry must bring; a bare string or an object without one is dropped
 * from the list, while `{ id: 'x' }` stays and gets an empty name. Missing facts aren't all read
 * alike when a profile is built: function calling counts as supported unless it is `false`, but
 * thinking, vision and image output count only when `true`. Without `maxOutputTokens` the profile
 * takes the default limit. Fields unknown here are kept, as the object is loose.
 */
const PresetModelSchema = z.looseObject({
  /** The model's name at the endpoint. */
  id: z.string(),
  name: text,
  contextWindowTokens: optionalNumber,
  maxOutputTokens: optionalNumber,
  thinking: optionalFlag,
  supportsVision: optionalFlag,
  supportsFunctionCalling: optionalFlag,
  supportsImageOutput: optionalFlag,
});

/**
 * Parsing fails without an `id`, a `baseUrl` or one usable model, and the caller then skips that
 * preset; other fields fall back, so an unknown `apiFormat` becomes `anthropic`. The pipe into a
 * tuple demands a first model after bad entries are gone, which is why `models[0]` needs no check
 * here or in `getPresetOrFetchedModel`. The transform fills empty choices: with models `x` and `y`
 * and only `compressModelId: 'y'` given, the default becomes `x` and the other stays `y`. A given
 * id isn't compared with the list; an unlisted one is resolved at lookup.
 */
export const ProviderPresetSchema = z
  .looseObject({
    id: z.string().min(1),
    name: text,
    description: text,
    apiKeyLabel: z.string().catch('API Key'),
    /** Where the user gets a key; empty when there is no such page. */
    purchaseUrl: text,
    baseUrl: z.string().min(1),
    apiFormat: z.enum(['anthropic', 'openai', 'gemini']).catch('anthropic'),
    /** The models of a profile for which the user chooses none: the one that answers, and the one that summarises. */
    defaultModelId: text,
    compressModelId: text,
    /** Tells machines how to read the endpoint's list of models. */
    catalogDialect: lenient(z.literal('new-api')),
    models: listOf(PresetModelSchema).pipe(z.tuple([PresetModelSchema], PresetModelSchema)),
  })
  .transform((preset) => ({
    ...preset,
    defaultModelId: preset.defaultModelId || preset.models[0].id,
    compressModelId: preset.compressModelId || preset.models[0].id,
  }));

/**
 * `name` is required in this type though a machine may omit it, because the type describes what
 * parsing gives. The loose schema also admits further properties, so the compiler doesn't report a
 * misspelled optional field in the table below.
 */
export type LlmPresetModel = z.infer<typeof PresetModelSchema>;
/**
 * This is the shape after the transform, which never runs on the constants below when the app uses
 * them. So each of them must spell out both model ids and its texts. The tuple makes a preset with
 * an empty `models` a compile error, but the minimum lengths are checked only in parsing, which
 * lets the custom gateway have an empty `baseUrl`.
 */
export type LlmProviderPreset = z.infer<typeof ProviderPresetSchema>;

/**
 * States what the profile builder assumes anyway: DeepSeek V4 Pro lacks this flag and still gets
 * `supports_function_calling: true`. Only an explicit `false` would turn it off.
 */
const TOOLS = { supportsFunctionCalling: true };
/**
 * Includes the flag for tools, so an entry that spreads this needs no `TOOLS` besides. An entry
 * without it, such as GLM-5.2, yields `supports_vision: false`.
 */
const VISION = { supportsVision: true, ...TOOLS };
/**
 * More than a label, since it changes the default limits of a profile. Claude Sonnet 4 has it and
 * no `maxOutputTokens`, so its chat endpoint gets temperature 1 and 32,000 tokens; a chat model
 * without the flag gets 0.7 and 8192. A limit of the model's own still wins, as with the 393,216
 * of DeepSeek V4.1 Flash.
 */
const THINKING = { thinking: true };

/** Descriptions are shown translated by `llmProviderDescription`, which also knows them when a machine sends them. */
export const BUILTIN_LLM_PROVIDER_PRESETS: readonly LlmProviderPreset[] = [
  {
    id: 'deepseek',
    name: 'DeepSeek',
    description: 'DeepSeek 官方 Anthropic-compatible 入口，默认 V4.1 Flash（识图）+ V4 Pro。',
    apiKeyLabel: 'DeepSeek API Key',
    purchaseUrl: 'https://platform.deepseek.com/api_keys',
    baseUrl: 'https://api.deepseek.com/anthropic/v1',
    apiFormat: 'anthropic',
    defaultModelId: 'deepseek-flash',
    compressModelId: 'deepseek-flash',
    models: [
      { id: 'deepseek-v4-pro', name: 'DeepSeek V4 Pro', contextWindowTokens: 1_000_000, ...THINKING },
      {
        id: 'deepseek-flash',
        name: 'DeepSeek V4.1 Flash',
        contextWindowTokens: 1_000_000,
        maxOutputTokens: 393_216,
        ...THINKING,
        ...VISION,
      },
    ],
  },
  {
    id: 'openai',
    name: 'OpenAI',
    description: 'OpenAI Responses API，适合 GPT-5 / GPT-4.1 系列。',
    apiKeyLabel: 'OpenAI API Key',
    purchaseUrl: 'https://platform.openai.com/api-keys',
    baseUrl: 'https://api.openai.com/v1',
    apiFormat: 'openai',
    defaultModelId: 'gpt-5.1',
    compressModelId: 'gpt-4.1-mini',
    models: [
      { id: 'gpt-5.1', name: 'GPT-5.1', contextWindowTokens: 400_000, ...THINKING, ...VISION },
      { id: 'gpt-5.2', name: 'GPT-5.2', contextWindowTokens: 400_000, ...THINKING, ...VISION },
      { id: 'gpt-5.2-pro', name: 'GPT-5.2 Pro', contextWindowTokens: 400_000, ...THINKING, ...VISION },
      { id: 'gpt-4.1', name: 'GPT-4.1', contextWindowTokens: 1_000_000, ...VISION },
      { id: 'gpt-4.1-mini', name: 'GPT-4.1 Mini', contextWindowTokens: 1_000_000, ...VISION },
    ],
  },
  {
    id: 'anthropic',
    name: 'Anthropic',
    description: 'Claude 官方 Messages API。',
    apiKeyLabel: 'Anthropic API Key',
    purchaseUrl: 'https://console.anthropic.com/settings/keys',
    baseUrl: 'https://api.anthropic.com/v1',
    apiFormat: 'anthropic',
    defaultModelId: 'claude-sonnet-4-20250514',
    compressModelId: 'claude-3-5-haiku-20241022',
    models: [
      {
        id: 'claude-opus-4-1-20250805',
        name: 'Claude Opus 4.1',
        contextWindowTokens: 200_000,
        ...THINKING,
        ...VISION,
      },
      {
        id: 'claude-opus-4-20250514',
        name: 'Claude Opus 4',
        contextWindowTokens: 200_000,
        ...THINKING,
        ...VISION,
      },
      {
        id: 'claude-sonnet-4-20250514',
        name: 'Claude Sonnet 4',
        contextWindowTokens: 200_000,
        ...THINKING,
        ...VISION,
      },
      {
        id: 'claude-3-7-sonnet-20250219',
        name: 'Claude Sonnet 3.7',
        contextWindowTokens: 200_000,
        ...THINKING,
        ...VISION,
      },
      { id: 'claude-3-5-haiku-20241022', name: 'Claude Haiku 3.5', contextWindowTokens: 200_000, ...VISION },
    ],
  },
  {
    id: 'gemini',
    name: 'Google Gemini',
    description: 'Google Gemini 原生 generateContent API。',
    apiKeyLabel: 'Gemini API Key',
    purchaseUrl: 'https://aistudio.google.com/apikey',
    baseUrl: 'https://generativelanguage.googleapis.com/v1beta',
    apiFormat: 'gemini',
    defaultModelId: 'gemini-3-pro-preview',
    compressModelId: 'gemini-2.5-flash',
    models: [
      {
        id: 'gemini-3-pro-preview',
        name: 'Gemini 3 Pro Preview',
        contextWindowTokens: 1_000_000,
        ...THINKING,
        ...VISION,
      },
      { id: 'gemini-2.5-flash', name: 'Gemini 2.5 Flash', contextWindowTokens: 1_000_000, ...VISION },
      {
        id: 'gemini-2.5-flash-lite',
        name: 'Gemini 2.5 Flash Lite',
        contextWindowTokens: 1_000_000,
        ...VISION,
      },
    ],
  },
  {
    id: 'openrouter',
    name: 'OpenRouter',
    description: 'OpenRouter Anthropic-compatible 入口，一个 key 接多家模型。',
    apiKeyLabel: 'OpenRouter API Key',
    purchaseUrl: 'https://openrouter.ai/settings/keys',
    baseUrl: 'https://openrouter.ai/api/v1',
    apiFormat: 'anthropic',
    defaultModelId: 'anthropic/claude-sonnet-4',
    compressModelId: 'openai/gpt-4.1-mini',
    models: [
      {
        id: 'anthropic/claude-sonnet-4',
        name: 'Claude Sonnet 4',
        contextWindowTokens: 200_000,
        ...THINKING,
        ...VISION,
      },
      { id: 'openai/gpt-5.1', name: 'GPT-5.1', contextWindowTokens: 400_000, ...THINKING, ...VISION },
      {
        id: 'google/gemini-3-pro-preview',
        name: 'Gemini 3 Pro Preview',
        contextWindowTokens: 1_000_000,
        ...THINKING,
        ...VISION,
      },
      {
        id: 'deepseek/deepseek-v4-pro',
        name: 'DeepSeek V4 Pro',
        contextWindowTokens: 1_000_000,
        ...THINKING,
      },
      { id: 'openai/gpt-4.1-mini', name: 'GPT-4.1 Mini', contextWindowTokens: 1_000_000, ...VISION },
    ],
  },
  {
    id: 'dashscope',
    name: 'Qwen / DashScope',
    description: '阿里云百炼 Anthropic-compatible Coding 入口。',
    apiKeyLabel: 'DashScope API Key',
    purchaseUrl: 'https://www.alibabacloud.com/help/en/model-studio/get-api-key',
    baseUrl: 'https://coding-intl.dashscope.aliyuncs.com/apps/anthropic/v1',
    apiFormat: 'anthropic',
    defaultModelId: 'qwen3.5-plus',
    compressModelId: 'qwen3.5-plus',
    models: [
      {
        id: 'qwen3.5-plus',
        name: 'Qwen 3.5 Plus',
        contextWindowTokens: 1_000_000,
        ...THINKING,
        ...VISION,
      },
      {
        id: 'qwen3-coder-plus',
        name: 'Qwen 3 Coder Plus',
        contextWindowTokens: 1_000_000,
        ...THINKING,
        ...TOOLS,
      },
      {
        id: 'qwen3-coder-next',
        name: 'Qwen 3 Coder Next',
        contextWindowTokens: 1_000_000,
        ...THINKING,
        ...TOOLS,
      },
    ],
  },
  {
    id: 'glm',
    name: 'GLM / Z.ai',
    description: '智谱 GLM Anthropic-compatible 入口。',
    apiKeyLabel: 'GLM API Key',
    purchaseUrl: 'https://docs.z.ai/guides/',
    baseUrl: 'https://api.z.ai/api/anthropic/v1',
    apiFormat: 'anthropic',
    defaultModelId: 'GLM-5.2',
    compressModelId: 'GLM-4.5-Air',
    models: [
      { id: 'GLM-5.2', name: 'GLM-5.2', contextWindowTokens: 1_000_000, ...THINKING, ...TOOLS },
      { id: 'GLM-5-Turbo', name: 'GLM-5 Turbo', contextWindowTokens: 200_000, ...THINKING, ...TOOLS },
      { id: 'GLM-4.5-Air', name: 'GLM-4.5 Air', contextWindowTokens: 128_000, ...TOOLS },
    ],
  },
  {
    id: 'kimi',
    name: 'Kimi',
    description: 'Kimi Coding Anthropic-compatible 入口。',
    apiKeyLabel: 'Kimi API Key',
    purchaseUrl: 'https://platform.moonshot.ai/console/api-keys',
    baseUrl: 'https://api.kimi.com/coding/v1',
    apiFormat: 'anthropic',
    defaultModelId: 'kimi-for-coding',
    compressModelId: 'kimi-for-coding',
    models: [
      {
        id: 'kimi-for-coding',
        name: 'Kimi For Coding',
        contextWindowTokens: 262_000,
        ...THINKING,
        ...VISION,
      },
    ],
  },
  {
    id: 'minimax',
    name: 'MiniMax',
    description: 'MiniMax Anthropic-compatible 入口。',
    apiKeyLabel: 'MiniMax API Key',
    purchaseUrl: 'https://platform.minimax.io/docs/guides/quickstart',
    baseUrl: 'https://api.minimax.io/anthropic/v1',
    apiFormat: 'anthropic',
    defaultModelId: 'MiniMax-M3',
    compressModelId: 'MiniMax-M2.5',
    models: [
      { id: 'MiniMax-M3', name: 'MiniMax M3', contextWindowTokens: 1_000_000, ...THINKING, ...VISION },
      { id: 'MiniMax-M2.7', name: 'MiniMax M2.7', contextWindowTokens: 200_000, ...THINKING, ...TOOLS },
      {
        id: 'MiniMax-M2.7-highspeed',
        name: 'MiniMax M2.7 Highspeed',
        contextWindowTokens: 200_000,
        ...THINKING,
        ...TOOLS,
      },
      { id: 'MiniMax-M2.5', name: 'MiniMax M2.5', contextWindowTokens: 200_000, ...TOOLS },
    ],
  },
  {
    id: 'xai',
    name: 'xAI',
    description: 'xAI OpenAI-compatible 入口。',
    apiKeyLabel: 'xAI API Key',
    purchaseUrl: 'https://console.x.ai/',
    baseUrl: 'https://api.x.ai/v1',
    apiFormat: 'openai',
    defaultModelId: 'grok-4',
    compressModelId: 'grok-3-mini',
    models: [
      { id: 'grok-4', name: 'Grok 4', contextWindowTokens: 256_000, ...THINKING, ...VISION },
      { id: 'grok-3-mini', name: 'Grok 3 Mini', contextWindowTokens: 128_000, ...TOOLS },
    ],
  },
];

/**
 * Code elsewhere tells the gateway by this id alone, so a machine that declares a preset with it
 * replaces the one below, and no second is appended. The id also brings exceptions: the preset is
 * never matched to a saved profile by endpoint, is passed over when an unknown provider id needs a
 * substitute, and accepts unlisted models, so `own` becomes a model with both id and name `own`.
 */
export const CUSTOM_LLM_PROVIDER_PRESET_ID = 'custom';

/** For an own gateway, a relay or a provider without a preset. Its one model holds the place until they are fetched. */
export const CUSTOM_LLM_PROVIDER_PRESET: LlmProviderPreset = {
  id: CUSTOM_LLM_PROVIDER_PRESET_ID,
  name: '自定义 / 中转站',
  description: '自建网关、中转站或未内置的厂商：填 Base URL 与 API 格式后拉取模型。',
  apiKeyLabel: 'API Key',
  purchaseUrl: '',
  baseUrl: '',
  apiFormat: 'openai',
  defaultModelId: '',
  compressModelId: '',
  models: [{ id: '', name: '待拉取' }],
};
