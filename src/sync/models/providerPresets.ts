/** The providers from which the user builds profiles with own keys, where a machine declares its choice of them. */
import { z } from 'zod';
import { lenient, optionalFlag, optionalNumber } from '@/utils/lenient';

const text = z.string().catch('');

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

const ProviderPresetSchema = z
  .looseObject({
    id: z.string().min(1),
    name: text,
    description: text,
    apiKeyLabel: z.string().catch('API Key'),
    /** Where the user gets a key; empty when there is no such page. */
    purchaseUrl: text,
    baseUrl: z.string().min(1),
    apiFormat: z.enum(['anthropic', 'openai', 'gemini']).catch('anthropic'),
    defaultModelId: text,
    compressModelId: text,
    /** Tells machines how to read the endpoint's list of models. */
    catalogDialect: lenient(z.literal('new-api')),
    models: z.tuple([PresetModelSchema], PresetModelSchema),
  })
  .transform((preset) => ({
    ...preset,
    defaultModelId: preset.defaultModelId || preset.models[0].id,
    compressModelId: preset.compressModelId || preset.models[0].id,
  }));

export type LlmPresetModel = z.infer<typeof PresetModelSchema>;
export type LlmProviderPreset = z.infer<typeof ProviderPresetSchema>;

let declared: readonly LlmProviderPreset[] | null = null;

/** Null until a machine has declared any: then the built-in ones are offered. */
export function declaredLlmProviderPresets(): readonly LlmProviderPreset[] | null {
  return declared;
}

/** The last usable declaration holds for every machine; one without a usable entry changes nothing. */
export function setDeclaredLlmProviderPresets(presets: unknown): void {
  if (!Array.isArray(presets)) return;
  const usable = presets.flatMap((preset: unknown) => ProviderPresetSchema.safeParse(preset).data ?? []);
  if (usable.length > 0) declared = usable;
}
