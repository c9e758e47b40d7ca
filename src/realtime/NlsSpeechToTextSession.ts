/**
 * Records speech and has it transcribed: by a stream while the user speaks, and afterwards by an upload of what the
 * stream missed.
 */
import { Modal } from '@/modal/modalManager';
import { recordingAudioSession, type SampleRecorder, startSampleRecorder } from '@/platform/audioCapture';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { elapsedSince } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { KeepAwake } from '@/utils/KeepAwake';
import { pause } from '@/utils/pause';
import { frontendLog } from '@/utils/tauri';
import { createAppStreamingDictation } from './appStreamingDictation';
import { transcribeDictationAudio } from './dictationAsr';
import { StreamingMp3Encoder } from './dictationMp3';
import { appendFloat32PcmChunk, createPcmChunkBuffer, NLS_ASR_SAMPLE_RATE } from './pcmChunks';
import {
  awaitLastAudioRelease,
  getTranscriptionCallback,
  stopSpeechToText,
  trackAudioRelease,
} from './RealtimeSession';
import type { StreamingDictationController, UploadSegment } from './StreamingDictationController';
import type { NlsCredentials, SpeechToTextSession } from './speechSession';

const BLOCK_SAMPLES = 2048;
const SECOND_TRY_AFTER_MS = 150;
const WARM_UP_MS = 800;
const WARM_UP_POLL_MS = 50;
const LEVEL_EVERY_MS = 50;
const LEVEL_GAIN = 2.6;
const DIAGNOSIS_EVERY_MS = 1000;
const COVERAGE_WARN_BELOW = 0.9;
const COVERAGE_WARN_AFTER_MS = 1000;
const KEEP_AWAKE_TAG = 'norvo-voice-recording';
/** Uses the audio session, whichever take it is. */
const DICTATION = {};

/** The stream also keeps the sound, until there is a text for it. */
type Take = {
  streaming: StreamingDictationController;
  nls: NlsCredentials | null;
  /** The texts of the slices that were uploaded before a segment's upload broke off, by its sound. */
  sliceTexts: WeakMap<readonly Int16Array[], string[]>;
};

/**
 * One use of the microphone. It ends with the stop, while its take lives on through the
 * transcription and any retry. Callbacks and waits compare it by identity with the session's
 * current capture to see whether they are outdated.
 */
type Capture = {
  take: Take;
  recorder: Promise<SampleRecorder> | null;
  isRecording: boolean;
  capturedSamples: number;
  /** When the first sample was recorded; null until then. */
  startedAt: number | null;
  /**
   * Zero lets the first block through both time limits, so the meter and the diagnosis start
   * without a delay.
   */
  levelAt: number;
  diagnosedAt: number;
  keepAwake: KeepAwake;
};

type StopOptions = { signal?: AbortSignal };

const warn = (what: string, error: unknown) =>
  frontendLog(`[voice-asr] ${what}: ${errorText(error)}`, 'warn');

export class NlsSpeechToTextSession implements SpeechToTextSession {
  /** Set from the start of a take. Any other capture was stopped, whatever it still waits for. */
  private capture: Capture | null = null;
  /**
   * Keeps the sound of a failed transcription until it is tried again, cleared, or given up by the
   * start of a new take.
   */
  private failedTake: Take | null = null;
  private audioRelease: Promise<void> = Promise.resolve();

  isActive(): boolean {
    return this.capture?.isRecording ?? false;
  }

  /** Resolves without recording when the capture is stopped before the microphone is open. */
  async start({ nls }: { nls: NlsCredentials | null }): Promise<void> {
    this.clearPendingRetry();
    // A capture that still runs is dropped here without being transcribed; only `stop` leads to a
    // text.
    if (this.capture) this.endCapture(this.capture).streaming.abort();
    // The stream connects while the microphone opens.
    const streaming = createAppStreamingDictation();
    streaming.begin();
    const capture: Capture = {
      take: { streaming, nls, sliceTexts: new WeakMap() },
      recorder: null,
      isRecording: false,
      capturedSamples: 0,
      startedAt: null,
      levelAt: 0,
      diagnosedAt: 0,
      keepAwake: new KeepAwake(KEEP_AWAKE_TAG, (step, error) => warn(`keep-awake ${step} failed`, error)),
    };
    // Set before the first wait, so that a stop during the opening finds the capture and can end
    // it.
    this.capture = capture;
    void capture.keepAwake.acquire();
    try {
      await this.openMicrophone(capture);
    } catch (error) {
      // Whoever ended the capture has already dealt with its take, so a late error from the
      // opening concerns nobody.
      if (this.capture !== capture) return;
      this.endCapture(capture).streaming.abort();
      throw error;
    }
    if (this.capture !== capture) return;
    capture.isRecording = true;
    storage.getState().setRealtimeMode('speaking');
    storage.getState().setRealtimeStatus('connected');
  }

  /**
   * The capture ends before anything is awaited, so blocks that arrive during the transcription
   * are not added. Without a capture, or without a sample, there is nothing to upload and only the
   * state is reset.
   */
  async stop({ signal }: StopOptions = {}): Promise<void> {
    const take = this.capture && this.endCapture(this.capture);
    storage.getState().setRealtimeVoiceLevel(0);
    if (take && take.streaming.totalSamples > 0) return this.transcribe(take, signal);
    frontendLog('[voice-asr] stop skipped: empty pcm buffer', 'warn');
    take?.streaming.abort();
    storage.getState().setRealtimeMode('idle');
  }

  /**
   * Starts nothing itself: the release began when the capture ended, and this is the promise of
   * the latest one. It is already resolved if there was none.
   */
  releaseAudio(): Promise<void> {
    return this.audioRelease;
  }

  async retryLastStop({ signal }: StopOptions = {}): Promise<void> {
    const take = this.failedTake;
    if (!take) throw new Error('No retained dictation audio to retry');
    // Taken out first, because `transcribe` puts the take back if it fails again.
    this.failedTake = null;
    await this.transcribe(take, signal);
  }

  hasPendingRetry(): boolean {
    return this.failedTake !== null;
  }

  clearPendingRetry(): void {
    this.failedTake?.streaming.abort();
    this.failedTake = null;
  }

  /**
   * Checks after its waits whether the capture was stopped, and then returns quietly. Activation
   * and recorder each get a second try after 150 ms. An activation that fails twice is only
   * logged, but a recorder that fails twice makes `start` reject.
   */
  private async openMicrophone(capture: Capture): Promise<void> {
    const isStopped = () => this.capture !== capture;
    await awaitLastAudioRelease();
    if (isStopped()) return;
    await activateAudioSession().catch(async (error) => {
      warn(`audio session activation failed; retrying in ${SECOND_TRY_AFTER_MS}ms`, error);
      await pause(SECOND_TRY_AFTER_MS);
      if (isStopped()) return;
      await activateAudioSession().catch((again) => warn('audio session activation retry failed', again));
    });
    if (isStopped()) return;
    await this.startRecorder(capture).catch(async (error) => {
      warn(`recorder.start failed; retrying in ${SECOND_TRY_AFTER_MS}ms`, error);
      await pause(SECOND_TRY_AFTER_MS);
      if (isStopped()) return;
      await activateAudioSession().catch((again) => warn('audio session re-activation failed', again));
      if (!isStopped()) await this.startRecorder(capture);
    });

    // `handleSamples` sets `startedAt` with the first block, which ends the wait. At most 800 / 50
    // = 16 pauses are made; after that the take goes on without sound, with only a warning.
    for (let waited = 0; capture.startedAt === null && waited < WARM_UP_MS; waited += WARM_UP_POLL_MS) {
      if (isStopped()) return;
      await pause(WARM_UP_POLL_MS);
    }
    if (capture.startedAt === null && !isStopped()) {
      frontendLog('[voice-asr] no audio frames after warmup window; mic may be cold', 'warn');
    }
  }

  private async startRecorder(capture: Capture): Promise<void> {
    // Stored before it is awaited, so that `endCapture` can also close a recorder that is still
    // opening.
    capture.recorder = startSampleRecorder({
      sampleRate: NLS_ASR_SAMPLE_RATE,
      blockSamples: BLOCK_SAMPLES,
      onSamples: (samples, count) => {
        if (this.capture === capture) handleSamples(capture, samples, count);
      },
      onLost: () => {
        if (this.capture !== capture) return;
        // Goes the way of an ordinary stop, so what was said before the loss is still transcribed.
        // Once the capture has ended, the check above ignores further reports.
        void stopSpeechToText();
        Modal.alert(t('common.error'), t('i18nLive.microphoneLost'));
      },
    });
    await capture.recorder;
  }

  /** Runs without a wait, so that the next take can't mix with this one. */
  private endCapture(capture: Capture): Take {
    // Comes first, since late blocks are recognized by it. The release reads the field again after
    // its waits, and takes any capture found there for the next take.
    this.capture = null;
    logCaptureCoverage(capture);
    this.release(capture.recorder);
    void capture.keepAwake.release();
    return capture.take;
  }

  /** Also waits for a recorder that is still opening, since nobody else can use the microphone until then. */
  private release(opening: Capture['recorder']): void {
    const released = async () => {
      // A recorder that failed to open becomes null: there is nothing to stop, but the audio
      // session must still be given back.
      const recorder = await opening?.catch(() => null);
      await recorder?.stop().catch((error) => warn('recorder.stop failed', error));
      // If the next take has begun, it needs the audio session.
      if (!this.capture) await recordingAudioSession.release(DICTATION);
    };
    // Errors are caught before the promise is shared, so a failed release can't keep the next take
    // from opening the microphone.
    this.audioRelease = trackAudioRelease(
      released().catch((error) => warn('audio session deactivation failed', error)),
    );
  }

  private async transcribe(take: Take, signal?: AbortSignal): Promise<void> {
    const { setRealtimeStatus, setRealtimeMode, setRealtimeVoiceLevel } = storage.getState();
    const { streaming, nls } = take;
    setRealtimeMode('speaking');
    setRealtimeStatus('connecting');
    frontendLog(
      `[voice-asr] transcribing pcm samples=${streaming.totalSamples} segments=${streaming.segmentCount}`,
    );
    const upload: UploadSegment = ({ chunks, sampleCount }) => {
      const mp3Encoder = new StreamingMp3Encoder(NLS_ASR_SAMPLE_RATE);
      for (const chunk of chunks) mp3Encoder.append(chunk);
      const sliceTexts = take.sliceTexts.get(chunks) ?? [];
      // Stored before the upload starts, so the texts gathered in this array outlast a failure. If
      // two of three slices were done, the retry gets the same array with both texts. This works
      // only while a segment keeps the same `chunks` array, which is the key.
      take.sliceTexts.set(chunks, sliceTexts);
      return transcribeDictationAudio({ chunks, sampleCount, mp3Encoder, nls, sliceTexts, signal });
    };
    try {
      const { text } = await streaming.end(upload);
      // Read only now, because the user may have stopped waiting.
      const onTranscription = getTranscriptionCallback();
      frontendLog(`[voice-asr] transcription result length=${text.length}`, text ? 'info' : 'warn');
      if (!onTranscription) frontendLog('[voice-asr] transcription callback missing', 'warn');
      else if (text) onTranscription(text, true);
      // The stream is let go only after the text was handed over. If the callback throws, the take
      // is therefore still whole and is kept for a retry like any other failure.
      streaming.abort();
    } catch (error) {
      this.failedTake = take;
      frontendLog(
        `[voice-asr] transcription failed (audio retained for retry): ${errorText(error)}`,
        'error',
      );
      // While a newer capture is running, the status belongs to that one.
      if (!this.capture) setRealtimeStatus('error');
      throw error;
    } finally {
      // A take that outlives its watchdog must not change the state of the next one.
      if (!this.capture) {
        setRealtimeVoiceLevel(0);
        setRealtimeMode('idle');
      }
    }
  }
}

/**
 * Either step may reject, and the caller decides whether to try again. The owner passed here must
 * be the same object that the release passes.
 */
async function activateAudioSession(): Promise<void> {
  await recordingAudioSession.configure();
  await recordingAudioSession.activate(DICTATION);
}

function handleSamples(capture: Capture, samples: Float32Array, count: number): void {
  const now = Date.now();
  // A block arrives after its sound was recorded, so the start is dated back by the block's
  // length. At 16,000 samples a second, for example, 2048 samples would put it 128 ms before now.
  capture.startedAt ??= now - (count / NLS_ASR_SAMPLE_RATE) * 1000;
  capture.capturedSamples += count;
  // A new buffer for each block, because a segment keeps the very chunks it is given, which must
  // not change afterwards.
  const recorded = createPcmChunkBuffer();
  const level = appendFloat32PcmChunk(recorded, samples, count);
  for (const chunk of recorded.chunks) capture.take.streaming.push(chunk);

  if (elapsedSince(capture.diagnosedAt, now) >= DIAGNOSIS_EVERY_MS) {
    capture.diagnosedAt = now;
    logDiagnosis(samples, count, level);
  }
  // The sound was passed on above, so returning here skips only a movement of the meter, which
  // changes at most 20 times a second.
  if (elapsedSince(capture.levelAt, now) < LEVEL_EVERY_MS) return;
  capture.levelAt = now;
  storage.getState().setRealtimeVoiceLevel(Math.min(1, level * LEVEL_GAIN));
}

function logDiagnosis(samples: Float32Array, count: number, level: number): void {
  let [peak, sum] = [0, 0];
  // Only the first `count` samples belong to this block; the buffer may be longer.
  for (const sample of samples.subarray(0, count)) {
    peak = Math.max(peak, Math.abs(sample));
    sum += Math.abs(sample);
  }
  // The divisor is at least 1, so an empty block gives a mean of 0 instead of NaN.
  const [p, m, l] = [peak, sum / Math.max(1, count), level].map((value) => value.toFixed(4));
  frontendLog(`[voice-asr][diag] numFrames=${count} bufLen=${samples.length} peak=${p} mean=${m} level=${l}`);
}

/** Logs how much of the time was recorded, which reveals devices that lose sound. */
function logCaptureCoverage({ startedAt, capturedSamples }: Capture): void {
  // Without a first sample there is no start to measure from.
  if (startedAt === null) return;
  const elapsedMs = Math.round(Date.now() - startedAt);
  const capturedMs = Math.round((capturedSamples / NLS_ASR_SAMPLE_RATE) * 1000);
  // With 1700 ms captured in 2000 ms the ratio is 0.85, which is logged as a warning. The same
  // ratio after 900 ms is only information, since a short take says little. If no time has passed,
  // the ratio counts as 1 to avoid dividing by zero.
  const ratio = elapsedMs > 0 ? capturedMs / elapsedMs : 1;
  frontendLog(
    `[voice-asr] capture mode=native capturedMs=${capturedMs} elapsedMs=${elapsedMs} ratio=${ratio.toFixed(3)}`,
    ratio < COVERAGE_WARN_BELOW && elapsedMs > COVERAGE_WARN_AFTER_MS ? 'warn' : 'info',
  );
}
