/** The outside speech service, which recognises a short clip when the server can't. */
import { z } from 'zod';
import { speechServiceUrl } from '@/config/siteSettings';
import { publicFetch } from '@/net/publicFetch';
import { isParseError } from '@/utils/errorText';
import { NLS_ASR_SAMPLE_RATE } from './pcmChunks';

/** Longest clip that the service accepts. */
export const NLS_RESTFUL_ASR_MAX_DURATION_MS = 60_000;
/**
 * Used when the caller names no limit of its own.
 */
const NLS_RESTFUL_ASR_TIMEOUT_MS = 10_000;

const STATUS_SUCCESS = 20_000_000;

/**
 * A field that is missing or of the wrong type takes its fallback, so the empty answer `{}`
 * becomes status 0, which isn't success. JSON that is no object, such as `null`, still fails to
 * parse.
 */
const AnswerSchema = z.object({
  status: z.number().catch(0),
  result: z.string().catch(''),
  message: z.string().catch(''),
});

export const hasSpeechService = speechServiceUrl !== '';

export async function transcribeWithNlsRestfulAsr({
  token,
  appkey,
  wav,
  sampleRate = NLS_ASR_SAMPLE_RATE,
  timeoutMs = NLS_RESTFUL_ASR_TIMEOUT_MS,
  signal,
}: {
  token: string;
  appkey: string;
  wav: Uint8Array<ArrayBuffer>;
  sampleRate?: number;
  timeoutMs?: number;
  signal?: AbortSignal;
}): Promise<string> {
  const query = new URLSearchParams({
    appkey,
    token,
    format: 'wav',
    sample_rate: String(sampleRate),
    enable_punctuation_prediction: 'true',
    enable_inverse_text_normalization: 'true',
    enable_voice_detection: 'true',
  });
  const response = await publicFetch(`${speechServiceUrl}/stream/v1/asr?${query}`, {
    method: 'POST',
    body: wav,
    timeoutMs,
    signal,
  });
  // The body is read before the HTTP status is judged, so that an error can carry the service's
  // own message. A body that isn't JSON counts as an empty answer; another failure while reading,
  // such as an abort, passes through unchanged.
  const body: unknown = await response.json().catch((error: unknown) => {
    if (isParseError(error)) return {};
    throw error;
  });
  const { status, result, message } = AnswerSchema.parse(body);
  // An HTTP success with another status in its body still fails. A clip without recognised words
  // gives an empty text and no error.
  if (response.ok && status === STATUS_SUCCESS) return result.trim();
  throw new Error(message || `NLS ASR request failed: ${response.status}`);
}
