/** The server's operations for dictation. */
import { z } from 'zod';
import { encodeBase64 } from '@/encryption/base64';
import { isParseError } from '@/utils/errorText';
import { optionalFlag, optionalText } from '@/utils/lenient';
import { requireServerUrl } from '../server/serverConfig';
import { authedFetch } from './authedFetch';

export const NLS_TOKEN_TIMEOUT_MS = 8000;
export const DICTATION_TRANSCRIBE_TIMEOUT_MS = 10_000;
export const DICTATION_REWRITE_TIMEOUT_MS = 15_000;

export type DictationText = {
  text: string;
  /** Which model served the request; may be empty. */
  model: string;
  /** The server's own time. */
  elapsedMs: number;
};

const TextSchema = z
  .object({
    text: z.string().trim().catch(''),
    model: z.string().catch(''),
    elapsedMs: z.number().catch(0),
  })
  .catch({ text: '', model: '', elapsedMs: 0 });
const RefusalSchema = z.object({ error: z.string().min(1) });
const TokenSchema = z.looseObject({
  allowed: optionalFlag,
  token: optionalText,
  appkey: optionalText,
});

export type NlsTokenAnswer = z.infer<typeof TokenSchema>;

type Limits = { signal?: AbortSignal; timeoutMs?: number };

/** Credentials of the outside speech service. They count only when `allowed` is true and both texts are there. */
export async function fetchNlsToken({
  signal,
  timeoutMs = NLS_TOKEN_TIMEOUT_MS,
}: Limits = {}): Promise<NlsTokenAnswer> {
  const response = await askVoice('token', {}, { signal, timeoutMs });
  if (response.status === 400) return { allowed: false };
  if (!response.ok) throw new Error(`NLS token request failed: ${response.status}`);
  return TokenSchema.parse(await response.json());
}

/** Cleans up dictated text: filler words, punctuation. */
export async function rewriteDictation(
  text: string,
  signal?: AbortSignal,
  timeoutMs = DICTATION_REWRITE_TIMEOUT_MS,
): Promise<DictationText> {
  const response = await askVoice('rewrite', { text }, { signal, timeoutMs });
  return readText(response, 'Dictation rewrite failed');
}

/** Recognises the speech of a recorded clip. */
export async function transcribeDictation({
  audio,
  format,
  sampleRate,
  polish = true,
  timeoutMs = DICTATION_TRANSCRIBE_TIMEOUT_MS,
  signal,
}: {
  audio: Uint8Array;
  format: 'mp3' | 'wav';
  sampleRate: number;
  /** Whether the server cleans up the recognised text. */
  polish?: boolean;
} & Limits): Promise<DictationText> {
  const body = { audio: encodeBase64(audio), format, sampleRate, polish };
  const response = await askVoice('transcribe', body, { signal, timeoutMs });
  return readText(response, 'Dictation transcribe failed');
}

async function askVoice(call: string, body: object, limits: Limits): Promise<Response> {
  return authedFetch(`${requireServerUrl()}/v1/voice/${call}`, {
    method: 'POST',
    repeatable: true,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    ...limits,
  });
}

/** An answer that is not JSON counts as empty; one that is cut off, or comes too late, is a failure. */
async function readText(response: Response, failure: string): Promise<DictationText> {
  const answer: unknown = await response.json().catch((error: unknown) => {
    if (isParseError(error)) return {};
    throw error;
  });
  if (response.ok) return TextSchema.parse(answer);
  throw new Error(RefusalSchema.safeParse(answer).data?.error ?? `${failure}: ${response.status}`);
}
