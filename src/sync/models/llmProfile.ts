/** A language model of a machine: as the machine lists it, and as it is saved there. */
import { z } from 'zod';
import { lenient, optionalFlag, optionalNumber, optionalText } from '@/utils/lenient';

const flag = z.boolean().catch(false);
const text = z.string().catch('');

/** "anthropic", "openai", "gemini", or what a newer machine speaks: a save must not turn that into another. */
const apiFormat = z.string().min(1);

const ListedEndpointSchema = z
  .looseObject({
    /** Shows the user which key it is; the key itself stays on the machine. */
    api_key_masked: optionalText,
    base_url: text,
    model: text,
    temperature: optionalNumber,
    max_tokens: optionalNumber,
    context_window_tokens: optionalNumber,
  })
  .catch({ base_url: '', model: '' });

/** Further fields stay as the machine sent them. */
export const LlmProfileSchema = z.looseObject({
  id: z.string().min(1),
  name: text,
  description: optionalText,
  /** Managed by the platform and reached through its proxy. */
  isProxy: flag,
  isFree: optionalFlag,
  /** Paid by the user's subscription with the vendor. */
  isSubscription: flag,
  vendor: optionalText,
  subscriptionVendorTitle: optionalText,
  isDefault: flag,
  isCompressModel: flag,
  thinking: flag,
  apiFormat: lenient(apiFormat),
  supportedReasoningEfforts: lenient(z.array(z.string())),
  supportsFastMode: optionalFlag,
  supportsVision: optionalFlag,
  supportsComputerUse: optionalFlag,
  supportsImageOutput: optionalFlag,
  supportsFunctionCalling: optionalFlag,
  /** How full the context window is when the conversation is summarised. */
  compactionThresholdFraction: z.number().nullish().catch(null),
  /** What is left of a quota that several people share. */
  quotaSummary: optionalText,
  /** The vendor whose quota the machine reads for this model. */
  quotaVendor: optionalText,
  /** The provider doesn't report what is left. */
  quotaUnsupported: optionalFlag,
  /** The heading under which pickers list the model. */
  pickerGroup: optionalText,
  /** The model that answers. */
  chat: ListedEndpointSchema,
  /** The model that summarises long conversations. */
  compress: ListedEndpointSchema,
});

export type LlmProfile = z.infer<typeof LlmProfileSchema>;

const EndpointInputSchema = z.looseObject({
  /** A key as it was typed, or the reference under which a vault keeps it; empty leaves the machine's own as it is. */
  api_key: text,
  base_url: text,
  model: text,
  /** Missing where a machine lists none; see `withEndpointLimits`. */
  temperature: optionalNumber,
  max_tokens: optionalNumber,
  context_window_tokens: optionalNumber,
});

/** What saves a profile; a machine exports its own in the same form. */
export const LlmProfileInputSchema = z.looseObject({
  id: z.string().min(1),
  name: text,
  chat: EndpointInputSchema,
  compress: EndpointInputSchema,
  supports_vision: flag,
  supports_computer_use: flag,
  supports_function_calling: z.boolean().catch(true),
  supports_image_output: flag,
  thinking: flag,
  api_format: apiFormat.catch('anthropic'),
  /** The group under which pickers list the profile. */
  picker_group: z.string().nullish().catch(null),
  /** Of the profiles of a group, one has the model that summarises for all. */
  is_compress_model: optionalFlag,
  compaction_threshold_fraction: z.number().nullish().catch(null),
});

export type LlmProfileInput = z.infer<typeof LlmProfileInputSchema>;

/** For models of which nothing else is known. */
export function defaultEndpointLimits({ thinking }: Pick<LlmProfileInput, 'thinking'>) {
  return {
    chat: thinking ? { temperature: 1, max_tokens: 32_000 } : { temperature: 0.7, max_tokens: 8192 },
    compress: { temperature: 0.3, max_tokens: 4096 },
  };
}

/** Some machines refuse to save a profile without these numbers. */
export function withEndpointLimits(profile: LlmProfileInput): LlmProfileInput {
  const limits = defaultEndpointLimits(profile);
  const complete = (side: 'chat' | 'compress') => {
    const { temperature, max_tokens } = profile[side];
    return {
      ...profile[side],
      temperature: temperature ?? limits[side].temperature,
      max_tokens: max_tokens ?? limits[side].max_tokens,
    };
  };
  return { ...profile, chat: complete('chat'), compress: complete('compress') };
}
