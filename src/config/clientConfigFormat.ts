/** The document in which a private server publishes defaults for its clients: its form, and the text that is signed. */
import { z } from 'zod';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { isJsonObject } from '@/utils/json';

const nameSchema = z.string().regex(/\S/);
const capacitySchema = z.number().int().min(1).max(4_294_967_295);

/** Strict, so that neither a key nor a private endpoint can come along. */
export const publicModelSchema = z.strictObject({
  id: nameSchema,
  name: nameSchema,
  description: z.string().optional(),
  provider: nameSchema,
  apiFormat: z.enum(['anthropic', 'openai', 'gemini']).optional(),
  contextWindowTokens: capacitySchema.optional(),
  maxOutputTokens: capacitySchema.optional(),
  thinking: z.boolean().optional(),
  supportsFunctionCalling: z.boolean().optional(),
  supportsVision: z.boolean().optional(),
  transport: z.literal('proxy'),
});

/** Passes the object on as it is: a copy would lose a member named "__proto__", which the signature covers. */
const objectSchema = z.custom<Record<string, unknown>>(isJsonObject);

const envelopeSchema = z.object({
  algorithm: z.literal('Ed25519'),
  keyId: z.string(),
  signature: z.string(),
  payload: objectSchema,
});

const payloadSchema = z.object({
  schemaVersion: z.literal(1),
  audience: z.string(),
  issuedAt: z.string().refine((text) => momentOf(text) !== null),
  expiresAt: z.unknown().optional(),
  models: z.array(z.unknown()).nullish(),
  marketplaces: objectSchema.nullish(),
});

export type SignedClientConfigEnvelope = z.infer<typeof envelopeSchema>;

export type EnvelopeFault = 'malformed' | 'unsupported' | 'foreignMarketplace' | 'invalidModels';

export type EnvelopeVerdict =
  | { valid: true; envelope: SignedClientConfigEnvelope; signedText: string }
  | { valid: false; fault: EnvelopeFault };

const ISO_DATE_TIME = /^\d{4}-\d\d-\d\d(T\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:?\d\d)?)?$/i;

/** Checks everything but the signature. A valid envelope is the document itself, untouched. */
export function validateClientConfigEnvelope(
  document: unknown,
  audience: string,
  nowMs: number,
): EnvelopeVerdict {
  if (!isEnvelope(document)) return { valid: false, fault: 'malformed' };
  const fault = payloadFault(document.payload, audience, nowMs);
  if (fault) return { valid: false, fault };
  try {
    return { valid: true, envelope: document, signedText: canonicalJson(document.payload) };
  } catch {
    // The payload is nested too deeply for the stack.
    return { valid: false, fault: 'malformed' };
  }
}

/** RFC 8785: members sorted by their UTF-16 code units, no white space. */
export function canonicalJson(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(canonicalJson).join(',')}]`;
  if (!isJsonObject(value)) return JSON.stringify(value);
  const members = Object.keys(value)
    .sort()
    .map((name) => `${JSON.stringify(name)}:${canonicalJson(value[name])}`);
  return `{${members.join(',')}}`;
}

function payloadFault(candidate: unknown, audience: string, nowMs: number): EnvelopeFault | null {
  const { data: payload } = payloadSchema.safeParse(candidate);
  if (payload?.audience !== audience) return 'unsupported';
  if ((momentOf(payload.expiresAt) ?? Number.POSITIVE_INFINITY) <= nowMs) return 'unsupported';
  const sameOrigin = (url: unknown) =>
    typeof url === 'string' && parseUrl(url)?.origin.toLowerCase() === audience;
  if (!Object.values(payload.marketplaces ?? {}).every(sameOrigin)) return 'foreignMarketplace';
  const models = payload.models ?? [];
  return models.every((model) => publicModelSchema.safeParse(model).success) ? null : 'invalidModels';
}

/** Accepts only ISO dates, since engines differ in which other texts they parse. */
function momentOf(value: unknown): number | null {
  const moment = typeof value === 'string' && ISO_DATE_TIME.test(value) ? Date.parse(value) : Number.NaN;
  return Number.isNaN(moment) ? null : moment;
}

function isEnvelope(document: unknown): document is SignedClientConfigEnvelope {
  return envelopeSchema.safeParse(document).success;
}
