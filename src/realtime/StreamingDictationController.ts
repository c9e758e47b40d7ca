/**
 * One take of dictation. It is cut into segments, each with a stream of its own, and a segment's sound is kept until there
 * is a text for it: what a stream could not recognise is uploaded at the end.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import type { DictationBlockSummary } from './dictationBlocks';
import {
  type DictationLog,
  DictationStream,
  DictationStreamError,
  type DictationStreamFailure,
  type DictationStreamOptions,
  dictationStreamUrl,
} from './dictationStream';
import { joinSegmentTexts } from './joinSegmentTexts';
import { mergeStreamedWithUpload } from './mergeStreamedWithUpload';
import { NLS_ASR_SAMPLE_RATE, type PcmChunkBuffer } from './pcmChunks';
import { blockRms, isJunkFirstPartial, shouldRollSegment } from './segmentRules';

export const DICTATION_SEGMENT_SOFT_MS = 280_000;
export const DICTATION_SEGMENT_HARD_MS = 290_000;
export const DICTATION_STREAM_RECONNECT_DELAY_MS = 600;
/** In a row, without a word in between. */
export const DICTATION_STREAM_MAX_RECONNECTS = 5;
export const DICTATION_TOKEN_TIMEOUT_MS = 8000;
export const DICTATION_CONNECT_WAIT_TIMEOUT_MS = 8000;

export type SegmentFailureKind =
  DictationStreamFailure | 'token_timeout' | 'no_token' | 'connect_wait_timeout' | 'empty_result';

export type SegmentFailureReport = {
  kind: SegmentFailureKind;
  phase: 'recording' | 'stopping';
  segment: number;
  closeCode: number | null;
  segmentAudioMs: number;
  sinceLastTextMs: number | null;
  sawText: boolean;
};

/** The part of a dictation stream that a take uses. */
export type SegmentStream = Pick<DictationStream, 'start' | 'pushPcm' | 'finish' | 'abort'>;

export type StreamingDictationDependencies = {
  /** Asked once, when the take begins. */
  isEnabled(): boolean;
  getServerUrl(): string;
  getToken(): Promise<string | null>;
  /** Gets the text of the whole take so far. */
  onInterim(text: string): void;
  log?: DictationLog;
  /** A new segment began, because the last one was long enough or its stream broke. */
  onRollover?(index: number): void;
  reportFailure?(report: SegmentFailureReport): void;
  reportBlockSummary?(summary: DictationBlockSummary & { segment: number }): void;
  createStream?(options: DictationStreamOptions): SegmentStream;
  clock?: Clock;
  segmentSoftMs?: number;
  segmentHardMs?: number;
  sampleRate?: number;
  reconnectDelayMs?: number;
  maxReconnectAttempts?: number;
  tokenTimeoutMs?: number;
  connectWaitTimeoutMs?: number;
};

/** Transcribes the sound of one segment; `whole` when that is the whole take. */
export type UploadSegment = (segment: PcmChunkBuffer & { whole: boolean }) => Promise<string>;

export type StreamingTakeResult =
  | { via: 'stream'; text: string; firstTextMs: number | null; finishMs: number }
  | { via: 'upload'; text: string; reason: string };

type SegmentResult =
  | { via: 'stream'; text: string; firstTextMs: number | null; finishMs: number }
  | { via: 'fallback'; reason: string };

type Segment = {
  readonly index: number;
  /** Callbacks of earlier attempts count no more. */
  attemptGen: number;
  stream: SegmentStream | null;
  /** Settles when the stream has been made, or could not be. */
  connecting: Promise<void> | null;
  /** Calls off the connection that is to come. */
  cancelReconnect: (() => void) | null;
  /** Blocks for a stream that is not there yet. */
  early: Int16Array[];
  /** All of its sound, until it has a text. */
  pcm: Int16Array[];
  samples: number;
  /** As last shown by its stream. */
  text: string;
  sawInterim: boolean;
  lastTextAt: number | null;
  failure: string | null;
  /** It takes no more text, and no more failures. */
  closed: boolean;
  finishing: Promise<SegmentResult> | null;
  resolvedFallbackText: string | null;
};

type Failure = { reason: string; kind: SegmentFailureKind; closeCode?: number | null; reconnect?: boolean };

export class StreamingStepTimeout extends Error {
  override name = 'StreamingStepTimeout';

  constructor(
    message: string,
    readonly kind: 'token_timeout' | 'connect_wait_timeout',
  ) {
    super(message);
  }
}

export class StreamingDictationController {
  private readonly clock: Clock;
  private readonly sampleRate: number;
  private readonly segments: Segment[] = [];
  /** Streaming is switched off for this take. */
  private disabled = false;
  /** The stop has begun: there is no more sound to come. */
  private ending = false;
  private closed = false;
  private reconnectAttempts = 0;
  private shownText = '';

  constructor(private readonly dependencies: StreamingDictationDependencies) {
    this.clock = dependencies.clock ?? systemClock;
    this.sampleRate = dependencies.sampleRate ?? NLS_ASR_SAMPLE_RATE;
  }

  get segmentCount(): number {
    return this.segments.length;
  }

  get totalSamples(): number {
    return this.segments.reduce((sum, { samples }) => sum + samples, 0);
  }

  /** Why the first segment that failed did so. */
  get failed(): string | null {
    return this.segments.find(({ failure }) => failure !== null)?.failure ?? null;
  }

  get current(): Readonly<Segment> | null {
    return this.lastSegment();
  }

  begin(): void {
    this.disabled = !this.dependencies.isEnabled();
    this.openSegment();
  }

  /** Keeps the block itself, which must not change any more. */
  push(block: Int16Array): void {
    const segment = this.lastSegment();
    if (this.closed || this.ending || !segment) return;
    segment.pcm.push(block);
    segment.samples += block.length;
    if (segment.stream) segment.stream.pushPcm(block);
    else if (segment.failure === null || segment.cancelReconnect) segment.early.push(block);

    const { segmentSoftMs = DICTATION_SEGMENT_SOFT_MS, segmentHardMs = DICTATION_SEGMENT_HARD_MS } =
      this.dependencies;
    const limits = { softMs: segmentSoftMs, hardMs: segmentHardMs };
    // A stream that fails on the block has opened the next segment already.
    if (segment.closed || !shouldRollSegment(this.lengthMs(segment), blockRms(block), limits)) return;
    segment.finishing = this.finishSegment(segment);
    const next = this.openSegment();
    this.log(
      `[voice-asr] stream rollover → segment ${next.index} after ${Math.round(this.lengthMs(segment))}ms`,
    );
    this.dependencies.onRollover?.(next.index);
  }

  /** Fails only with `upload`, and may then be called again: whatever has a text keeps it. */
  async end(upload: UploadSegment): Promise<StreamingTakeResult> {
    const startedAt = this.clock.now();
    if (this.segments.length === 0) this.begin();
    this.ending = true;
    const last = this.lastSegment();
    if (last && !last.finishing) {
      if (this.segments.length > 1 && last.samples === 0) {
        this.discard(last);
        this.segments.pop();
      } else {
        last.finishing = this.finishSegment(last);
      }
    }
    const results = await Promise.all(this.segments.map(({ finishing }) => finishing));

    const whole = this.segments.length === 1;
    const texts: string[] = [];
    let times: { firstTextMs: number | null; finishMs: number } | null = null;
    let fallbackReason: string | null = null;
    for (const [index, segment] of this.segments.entries()) {
      const result = results[index];
      if (result?.via === 'stream') {
        const { text, firstTextMs, finishMs } = result;
        if (index === 0) times = { firstTextMs, finishMs };
        else if (times) times.finishMs = finishMs;
        texts.push(text);
        continue;
      }
      const reason = result?.reason ?? 'no stream';
      fallbackReason ??= reason;
      segment.resolvedFallbackText ??= await this.uploadSegment(segment, reason, {
        upload,
        whole,
        startedAt,
      });
      texts.push(segment.resolvedFallbackText);
    }
    this.closed = true;

    const text = joinSegmentTexts(texts);
    return fallbackReason === null && times
      ? { via: 'stream', text, ...times }
      : { via: 'upload', text, reason: fallbackReason ?? 'no stream' };
  }

  abort(): void {
    this.closed = true;
    this.ending = true;
    for (const segment of this.segments) {
      this.discard(segment);
      segment.pcm = [];
    }
  }

  private lastSegment(): Segment | null {
    return this.segments[this.segments.length - 1] ?? null;
  }

  private lengthMs({ samples }: Segment): number {
    return (samples / this.sampleRate) * 1000;
  }

  private log(text: string, level: 'info' | 'warn' = 'info'): void {
    this.dependencies.log?.(text, level);
  }

  private openSegment(delayMs = 0): Segment {
    const segment: Segment = {
      index: this.segments.length,
      attemptGen: 1,
      stream: null,
      connecting: null,
      cancelReconnect: null,
      early: [],
      pcm: [],
      samples: 0,
      text: '',
      sawInterim: false,
      lastTextAt: null,
      failure: this.disabled ? 'disabled' : null,
      closed: false,
      finishing: null,
      resolvedFallbackText: null,
    };
    this.segments.push(segment);
    if (this.disabled) return segment;
    if (delayMs > 0) this.connectLater(segment, delayMs);
    else segment.connecting = this.connect(segment, segment.attemptGen);
    return segment;
  }

  private connectLater(segment: Segment, delayMs: number): void {
    const attempt = segment.attemptGen;
    segment.connecting = new Promise((resolve) => {
      segment.cancelReconnect = this.clock.after(delayMs, () => {
        segment.cancelReconnect = null;
        const isOver = this.closed || this.ending || segment.closed || segment.finishing !== null;
        if (isOver || segment.attemptGen !== attempt) return resolve();
        segment.failure = null;
        resolve(this.connect(segment, attempt));
      });
    });
  }

  /** Never fails: what goes wrong is the segment's failure. */
  private async connect(segment: Segment, attempt: number): Promise<void> {
    const isCurrent = () => segment.attemptGen === attempt;
    const failToConnect = (error: unknown) => {
      if (isCurrent()) this.fail(segment, failureOf('connect', error, true));
    };
    const {
      getToken,
      getServerUrl,
      createStream = (options: DictationStreamOptions) => new DictationStream(options),
      tokenTimeoutMs = DICTATION_TOKEN_TIMEOUT_MS,
    } = this.dependencies;
    try {
      const tokenStep = { name: 'auth token', kind: 'token_timeout', limitMs: tokenTimeoutMs } as const;
      const token = await this.within(tokenStep, getToken());
      if (!isCurrent()) return;
      if (!token) return this.fail(segment, { reason: 'connect: Error: no auth token', kind: 'no_token' });
      if (this.closed || segment.closed || segment.failure !== null) return;

      const stream = createStream({
        url: dictationStreamUrl(getServerUrl()),
        token,
        log: this.dependencies.log,
        onSummary: (summary) =>
          this.dependencies.reportBlockSummary?.({ ...summary, segment: segment.index }),
        onText: (text) => {
          if (isCurrent()) this.showText(segment, text);
        },
        onError: (error) => {
          if (isCurrent()) this.fail(segment, failureOf('stream', error, true));
        },
      });
      segment.stream = stream;
      for (const block of segment.early) stream.pushPcm(block);
      segment.early = [];
      stream.start().catch(failToConnect);
    } catch (error) {
      failToConnect(error);
    }
  }

  private showText(segment: Segment, text: string): void {
    if (this.closed || segment.closed || segment.failure !== null) return;
    if (!segment.sawInterim && isJunkFirstPartial(text)) return;
    segment.sawInterim = true;
    segment.lastTextAt = this.clock.now();
    segment.text = text;
    this.reconnectAttempts = 0;
    this.emit();
  }

  private emit(): void {
    const text = joinSegmentTexts(this.segments.map((segment) => segment.text));
    if (this.closed || !text || text === this.shownText) return;
    this.shownText = text;
    this.dependencies.onInterim(text);
  }

  /** Never fails: without a text from its stream the segment is left to the upload. */
  private async finishSegment(segment: Segment): Promise<SegmentResult> {
    if (segment.cancelReconnect) {
      segment.failure ??= 'reconnect aborted on stop';
      this.discard(segment);
      return { via: 'fallback', reason: segment.failure };
    }
    const { connectWaitTimeoutMs = DICTATION_CONNECT_WAIT_TIMEOUT_MS } = this.dependencies;
    const step = {
      name: 'connect wait',
      kind: 'connect_wait_timeout',
      limitMs: connectWaitTimeoutMs,
    } as const;
    try {
      if (segment.connecting) await this.within(step, segment.connecting);
    } catch (error) {
      segment.attemptGen += 1;
      this.fail(segment, { reason: errorText(error), kind: step.kind });
    }

    const { stream } = segment;
    const result = stream && segment.failure === null ? await this.finishStream(segment, stream) : null;
    segment.closed = true;
    if (!result) return { via: 'fallback', reason: segment.failure ?? 'no stream' };
    const { text, firstTextMs, finishMs } = result;
    this.log(
      `[voice-asr] stream ok segment=${segment.index} firstTextMs=${firstTextMs ?? 'none'} finishMs=${finishMs} len=${text.length}`,
    );
    segment.text = text;
    segment.pcm = [];
    this.emit();
    return { via: 'stream', ...result };
  }

  private async finishStream(segment: Segment, stream: SegmentStream) {
    try {
      const result = await stream.finish();
      // The stream may take back what it showed. An end without a word for text that still stands is no answer, though.
      if (result.text || (segment.sawInterim && !segment.text)) return result;
      this.fail(segment, { reason: 'empty stream result', kind: 'empty_result' });
    } catch (error) {
      this.fail(segment, failureOf('finish', error, false));
    }
    return null;
  }

  /** Only the first failure of an attempt counts. */
  private fail(segment: Segment, { reason, kind, closeCode = null, reconnect = false }: Failure): void {
    if (segment.failure !== null || segment.closed || this.closed) return;
    segment.failure = reason;
    const isStopping = this.ending || segment.finishing !== null;
    try {
      this.dependencies.reportFailure?.({
        kind,
        phase: isStopping ? 'stopping' : 'recording',
        segment: segment.index,
        closeCode,
        segmentAudioMs: Math.round(this.lengthMs(segment)),
        sinceLastTextMs:
          segment.lastTextAt === null ? null : Math.round(this.clock.now() - segment.lastTextAt),
        sawText: segment.sawInterim,
      });
    } catch {
      // Whatever is wrong with the report, the take goes on.
    }
    this.letGo(segment);
    this.log(`[voice-asr] stream failed segment=${segment.index}: ${reason}`, 'warn');

    const { maxReconnectAttempts = DICTATION_STREAM_MAX_RECONNECTS } = this.dependencies;
    const isLast = segment === this.lastSegment();
    if (!reconnect || isStopping || !isLast || this.reconnectAttempts >= maxReconnectAttempts) return;
    this.reconnectAttempts += 1;
    const attempt = `attempt=${this.reconnectAttempts}/${maxReconnectAttempts}`;
    if (segment.sawInterim) this.freeze(segment, reason, attempt);
    else this.replay(segment, attempt);
  }

  /** The words on screen stay there, and a new segment takes over. */
  private freeze(segment: Segment, reason: string, attempt: string): void {
    const delayMs = this.dependencies.reconnectDelayMs ?? DICTATION_STREAM_RECONNECT_DELAY_MS;
    segment.closed = true;
    segment.finishing = Promise.resolve({ via: 'fallback', reason });
    const next = this.openSegment(delayMs);
    this.log(
      `[voice-asr] network/stream drop after interim text; froze segment=${segment.index} (${segment.samples} samples) and opened segment=${next.index} ${attempt} in ${delayMs}ms`,
    );
    this.dependencies.onRollover?.(next.index);
  }

  /** Nobody has seen a word yet, so the next stream hears the segment from its beginning. */
  private replay(segment: Segment, attempt: string): void {
    const delayMs = this.dependencies.reconnectDelayMs ?? DICTATION_STREAM_RECONNECT_DELAY_MS;
    segment.attemptGen += 1;
    segment.early = [...segment.pcm];
    this.log(
      `[voice-asr] network/stream drop before interim text; replaying segment=${segment.index} ${attempt} in ${delayMs}ms`,
    );
    this.connectLater(segment, delayMs);
  }

  private async uploadSegment(
    segment: Segment,
    reason: string,
    { upload, whole, startedAt }: { upload: UploadSegment; whole: boolean; startedAt: number },
  ): Promise<string> {
    if (reason !== 'disabled') {
      this.log(
        `[voice-asr] stream unavailable (${reason}) segment=${segment.index}; falling back to upload`,
        'warn',
      );
    }
    const { pcm: chunks, samples: sampleCount } = segment;
    const uploaded = sampleCount > 0 || whole ? await upload({ chunks, sampleCount, whole }) : '';
    const text = segment.text ? mergeStreamedWithUpload(segment.text, uploaded) : uploaded;
    segment.pcm = [];
    const tookMs = Math.round(this.clock.now() - startedAt);
    this.log(`[voice-asr] upload fallback done in ${tookMs}ms len=${text.length}`);
    return text;
  }

  /** Ends whatever the segment still has under way; its sound is kept. */
  private discard(segment: Segment): void {
    // First of all: a stream that is dropped may still call back.
    segment.attemptGen += 1;
    segment.closed = true;
    this.letGo(segment);
  }

  private letGo(segment: Segment): void {
    segment.cancelReconnect?.();
    segment.cancelReconnect = null;
    segment.early = [];
    segment.stream?.abort();
    segment.stream = null;
  }

  /** Fails when the step takes longer than it may. */
  private within<T>(
    { name, kind, limitMs }: { name: string; kind: StreamingStepTimeout['kind']; limitMs: number },
    pending: Promise<T>,
  ): Promise<T> {
    return new Promise((resolve, reject) => {
      const cancel = this.clock.after(limitMs, () =>
        reject(new StreamingStepTimeout(`${name} timeout after ${limitMs}ms`, kind)),
      );
      pending.then(resolve, reject).finally(cancel);
    });
  }
}

function failureOf(step: 'connect' | 'stream' | 'finish', error: unknown, reconnect: boolean): Failure {
  const name = error instanceof Error ? `${error.name}: ` : '';
  const known = error instanceof DictationStreamError || error instanceof StreamingStepTimeout;
  return {
    reason: `${step}: ${name}${errorText(error)}`,
    kind: known ? error.kind : 'other',
    closeCode: error instanceof DictationStreamError ? error.closeCode : null,
    reconnect,
  };
}
