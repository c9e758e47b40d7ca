/** Turns recorded speech into text by uploading it. */
import { createAbortError, raceWithSignal } from '@/net/abort';
import { transcribeDictation } from '@/sync/api/apiVoice';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { encodeMp3FromPcmChunks, type StreamingMp3Encoder } from './dictationMp3';
import { joinSegmentTexts } from './joinSegmentTexts';
import {
  hasSpeechService,
  NLS_RESTFUL_ASR_MAX_DURATION_MS,
  transcribeWithNlsRestfulAsr,
} from './nlsRestfulAsr';
import { encodeWavFromPcmChunks, NLS_ASR_SAMPLE_RATE, type PcmChunkBuffer } from './pcmChunks';
import type { NlsCredentials } from './speechSession';

/** Longest clip that the server accepts. */
const DICTATION_HTTP_SLICE_MAX_MS = 110_000;

type Clip = Readonly<PcmChunkBuffer> & {
  sampleRate: number;
  timeoutMs?: number;
  signal?: AbortSignal;
};

/** Resolves to the encoded clip, or to null if that fails. */
type EncodeMp3 = () => Promise<Uint8Array<ArrayBuffer> | null>;

/**
 * A clip that fits into one request goes up whole, with the caller's encoder and the outside
 * service at hand. A longer one is cut and uploaded slice by slice, one after the other, and the
 * texts are joined in order.
 */
export async function transcribeDictationAudio({
  chunks,
  sampleCount,
  sampleRate = NLS_ASR_SAMPLE_RATE,
  mp3Encoder,
  nls = null,
  sliceTexts = [],
  timeoutMs,
  signal,
}: Readonly<PcmChunkBuffer> & {
  sampleRate?: number;
  /** Must have been given exactly these chunks. Without it a clip that fits into one request is uploaded as WAV. */
  mp3Encoder?: StreamingMp3Encoder;
  /** Credentials of the outside service, which is tried only for clips that fit into one request. */
  nls?: NlsCredentials | null;
  /** Collects the text of each slice of a long clip. Pass it again after a failure to skip the slices that are done. */
  sliceTexts?: string[];
  /** Timeout of each request. */
  timeoutMs?: number;
  signal?: AbortSignal;
}): Promise<string> {
  const sliceLength = Math.floor((DICTATION_HTTP_SLICE_MAX_MS / 1000) * sampleRate);
  const slices = slicePcmChunks(chunks, sampleCount, sliceLength);
  const limits = { sampleRate, timeoutMs, signal };

  const [only] = slices;
  // An empty clip also comes back as one slice and takes this path.
  if (only && slices.length === 1) {
    // The encoder covers the whole recording, so it is of use only here; slices of a long clip are
    // encoded anew.
    const encode = async () => (mp3Encoder ? finishMp3(mp3Encoder, sampleCount) : null);
    return transcribeClip({ ...only, ...limits }, encode, nls);
  }

  const lengthMs = Math.round((sampleCount / sampleRate) * 1000);
  frontendLog(
    `[voice-asr] slicing long fallback audio (${lengthMs}ms) into ${slices.length} slices <=${DICTATION_HTTP_SLICE_MAX_MS}ms`,
  );
  // The number of stored texts is the index of the next slice. This holds only if a retry passes
  // the same sound and sample rate, so that the cuts fall in the same places.
  for (const slice of slices.slice(sliceTexts.length)) {
    if (signal?.aborted) {
      throw signal.reason instanceof Error
        ? signal.reason
        : createAbortError('Dictation transcription aborted');
    }
    const encode = () => encodeSlice(slice.chunks, sampleRate);
    // Stored only once the request has succeeded, so a failed slice is the first to be tried
    // again.
    sliceTexts.push(await transcribeClip({ ...slice, ...limits }, encode, null));
  }
  return joinSegmentTexts(sliceTexts);
}

/** Slices of at most `sliceLength` samples. Their chunks are views: no sound is copied. */
function slicePcmChunks(
  chunks: readonly Int16Array[],
  sampleCount: number,
  sliceLength: number,
): PcmChunkBuffer[] {
  if (sampleCount <= sliceLength || sliceLength <= 0) return [{ chunks: [...chunks], sampleCount }];
  const slices: PcmChunkBuffer[] = [];
  let slice: PcmChunkBuffer = { chunks: [], sampleCount: 0 };
  let left = sampleCount;
  for (const chunk of chunks) {
    // Advances by what was taken, since one chunk may fill several slices and one slice may span
    // several chunks. Chunks of 5 and 4 samples with a limit of 3 become 3, 2 + 1 and 3.
    for (let at = 0; at < chunk.length && left > 0; ) {
      // `subarray` stops at the end of the chunk, so the part can be shorter than asked for; the
      // counters below go by its real length.
      const part = chunk.subarray(at, at + Math.min(left, sliceLength - slice.sampleCount));
      slice.chunks.push(part);
      slice.sampleCount += part.length;
      at += part.length;
      left -= part.length;
      // A slice is closed when it is full or when `sampleCount` is used up; otherwise the next
      // chunk continues it.
      if (slice.sampleCount < sliceLength && left > 0) continue;
      slices.push(slice);
      slice = { chunks: [], sampleCount: 0 };
    }
  }
  // Reached with samples only if the chunks hold fewer than `sampleCount` promises.
  if (slice.sampleCount > 0) slices.push(slice);
  return slices;
}

async function transcribeClip(clip: Clip, encodeMp3: EncodeMp3, nls: NlsCredentials | null): Promise<string> {
  const { chunks, sampleCount, ...limits } = clip;
  const startedAt = performance.now();
  const elapsedMs = () => Math.round(performance.now() - startedAt);
  // Stands outside the `try`: a rejection here goes straight to the caller and never leads to the
  // outside service. An encoder that merely fails gives null, and WAV is sent instead.
  const mp3 = await raceWithSignal(encodeMp3(), clip.signal);
  // A function, because the WAV may be needed at once, only after a failure, or not at all.
  const wav = () => encodeWavFromPcmChunks(chunks, sampleCount, clip.sampleRate);
  const audio = mp3 ?? wav();
  try {
    const answer = await transcribeDictation({ audio, format: mp3 ? 'mp3' : 'wav', polish: true, ...limits });
    frontendLog(
      `[voice-asr] qwen ok model=${answer.model} upstreamMs=${answer.elapsedMs} totalMs=${elapsedMs()} len=${answer.text.length}`,
    );
    return answer.text;
  } catch (error) {
    // After a cancel no further request may start, whatever the error was.
    if (clip.signal?.aborted) throw error;
    const isShort = (sampleCount / clip.sampleRate) * 1000 <= NLS_RESTFUL_ASR_MAX_DURATION_MS;
    // Null unless the service is set up, the clip is short enough and both token and app key are
    // filled in.
    const credentials = hasSpeechService && isShort && nls?.token && nls.appkey ? nls : null;
    frontendLog(
      `[voice-asr] qwen failed after ${elapsedMs()}ms: ${errorText(error)}; fallback=${credentials !== null}`,
      'warn',
    );
    if (!credentials) throw error;
    // This service is given WAV: `audio` is reused if it is that already, otherwise the chunks are
    // encoded now.
    return transcribeWithNlsRestfulAsr({ ...credentials, wav: mp3 ? wav() : audio, ...limits });
  }
}

/**
 * Ends the encoding that ran alongside the recording. A null file is no error to the caller; the
 * cause is taken from the encoder and logged.
 */
async function finishMp3(
  encoder: StreamingMp3Encoder,
  sampleCount: number,
): Promise<Uint8Array<ArrayBuffer> | null> {
  const startedAt = performance.now();
  const file = await encoder.finish();
  const flushMs = Math.round(performance.now() - startedAt);
  if (file) {
    // Each sample has 2 bytes, so 50,000 samples are logged as 100000B.
    frontendLog(`[voice-asr] mp3 ready pcm=${sampleCount * 2}B -> ${file.length}B flush=${flushMs}ms`);
  } else {
    const reason = errorText(encoder.error);
    frontendLog(`[voice-asr] streaming mp3 encode failed, sending wav: ${reason}`, 'warn');
  }
  return file;
}

async function encodeSlice(
  chunks: readonly Int16Array[],
  sampleRate: number,
): Promise<Uint8Array<ArrayBuffer> | null> {
  // Turns a failed encoding into null, so that the slice goes up as WAV and the rest of the clip
  // is not lost.
  try {
    return await encodeMp3FromPcmChunks(chunks, sampleRate);
  } catch (error) {
    frontendLog(`[voice-asr] slice mp3 encode failed, sending wav: ${errorText(error)}`, 'warn');
    return null;
  }
}
