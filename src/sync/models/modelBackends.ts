/** What a machine says of the models that serve other tasks than the conversation itself. */
import { z } from 'zod';
import { lenient, listOf, optionalText, textOrNull } from '@/utils/lenient';

const MediaCandidateSchema = z.object({
  /** Begins with the vendor and ":" for a subscription, and with "profile:" for a model of the list. */
  key: z.string(),
  label: z.string().catch(''),
  kind: lenient(z.enum(['subscription', 'managed', 'byok', 'profile'])),
  description: optionalText,
  model: optionalText,
  available: z.boolean().catch(false),
});

/** What makes or reads images or videos for all agents of a machine. */
export const MediaBackendSchema = z.object({
  /** Null is the automatic choice. */
  selected: textOrNull,
  /** In the machine's order of preference. */
  candidates: listOf(MediaCandidateSchema),
});

/** The model for small tasks, such as titles. */
export const LightModelSchema = z.object({
  selected: lenient(z.object({ profileId: z.string() }).nullable()),
  /** What the machine takes without a choice. In the lane "compress" the source has declared a model of that name. */
  auto: lenient(z.object({ profileId: z.string(), lane: optionalText, model: optionalText }).nullable()),
});

export type MediaBackendInfo = z.infer<typeof MediaBackendSchema>;
export type MediaBackendCandidate = z.infer<typeof MediaCandidateSchema>;
export type LightModelInfo = z.infer<typeof LightModelSchema>;
