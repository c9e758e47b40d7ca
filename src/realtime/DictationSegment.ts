/** One segment of a dictation: a stretch of sound with a stream of its own. The sound is kept until there is a text for it. */
import { type Clock, systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import type { DictationBlockSummary } from './dictationBlocks';
import {
  type DictationLog,
  DictationStream,
  DictationStreamError,
  type DictationStreamFailure,
  type DictationStreamOptions,
  type DictationStreamResult,
  dictationStreamUrl,
} from './dictationStream';
import { NLS_ASR_SAMPLE_RATE } from './pcmChunks';
import { isJunkFirstPartial } from './segmentRules';

const DICTATION_TOKEN_TIMEOUT_MS = 8000;
const DICTATION_CONNECT_WAIT_TIMEOUT_MS = 8000;

type SegmentFailureKind =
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

/** The part of a dictation stream that a segment uses. */
type SegmentStream = Pick<DictationStream, 'start' | 'pushPcm' | 'finish' | 'abort'>;

export type SegmentDependencies = {
  getServerUrl(): string;
  getToken(): Promise<string | null>;
  log?: DictationLog;
  reportFailure?(report: SegmentFailureReport): void;
  reportBlockSummary?(summary: DictationBlockSummary & { segment: number }): void;
  createStream?(options: DictationStreamOptions): SegmentStream;
  clock?: Clock;
  sampleRate?: number;
  tokenTimeoutMs?: number;
  connectWaitTimeoutMs?: number;
};

type SegmentEvents = {
  /** `text` has changed: by words that are spoken now, or by the end of the stream. */
  onText(cause: 'words' | 'end'): void;
  /** The stream broke while there was more to record. */
  onBroken(reason: string): void;
};

type SegmentResult = ({ via: 'stream' } & DictationStreamResult) | { via: 'fallback'; reason: string };

type Failure = {
  reason: string;
  kind: SegmentFailureKind;
  closeCode?: number | null;
  /** Another stream may do better. */
  isBreak?: boolean;
};

class StreamingStepTimeout extends Error {
  override name = 'StreamingStepTimeout';

  constructor(
    message: string,
    readonly kind: 'token_timeout' | 'connect_wait_timeout',
  ) {
    super(message);
  }
}

export class DictationSegment {
  /** The latest text from its stream. */
  text = '';
  hasShownText = false;
  /** All of its sound, until it has a text. */
  pcm: Int16Array[] = [];
  samples = 0;
  failure: string | null = null;

  private readonly clock: Clock;
  private readonly sampleRate: number;
  /** Callbacks of earlier attempts are ignored. */
  private attempt = 1;
  private stream: SegmentStream | null = null;
  /** Settles when the stream has been made, or could not be. */
  private connecting: Promise<void> | null = null;
  /** Cancels the planned reconnection. */
  private cancelReconnect: (() => void) | null = null;
  /** Blocks that wait for the stream to open. */
  private early: Int16Array[] = [];
  private lastTextAt: number | null = null;
  /** True once further texts and failures are ignored. */
  private isClosed = false;
  private result: Promise<SegmentResult> | null = null;

  constructor(
    readonly index: number,
    private readonly dependencies: SegmentDependencies,
    private readonly events: SegmentEvents,
  ) {
    this.clock = dependencies.clock ?? systemClock;
    this.sampleRate = dependencies.sampleRate ?? NLS_ASR_SAMPLE_RATE;
  }

  get lengthMs(): number {
    return (this.samples / this.sampleRate) * 1000;
  }

  get isFinishing(): boolean {
    return this.result !== null;
  }

  get isReconnecting(): boolean {
    return this.cancelReconnect !== null;
  }

  /** Opens a stream for the segment, which otherwise only keeps its sound. */
  connect(delayMs = 0): void {
    const { attempt } = this;
    if (delayMs === 0) {
      this.connecting = this.openStream(attempt);
      return;
    }
    this.connecting = new Promise((resolve) => {
      this.cancelReconnect = this.clock.after(delayMs, () => {
        this.cancelReconnect = null;
        if (this.isClosed || this.isFinishing || this.attempt !== attempt) return resolve();
        this.failure = null;
        resolve(this.openStream(attempt));
      });
    });
  }

  /** Keeps the block itself, which must not change any more. */
  push(block: Int16Array): void {
    this.pcm.push(block);
    this.samples += block.length;
    if (this.stream) this.stream.pushPcm(block);
    else if (this.failure === null || this.isReconnecting) this.early.push(block);
  }

  /** Sends the segment to a new stream from its beginning. Only for a segment of which no word was shown yet. */
  replay(delayMs: number): void {
    this.attempt += 1;
    this.early = [...this.pcm];
    this.connect(delayMs);
  }

  /** Keeps the words that are on screen, and leaves the sound to the upload. */
  freeze(reason: string): void {
    this.isClosed = true;
    this.result = Promise.resolve({ via: 'fallback', reason });
  }

  /** Never rejects: without a text from its stream the segment is left to the upload. */
  finish(): Promise<SegmentResult> {
    this.result ??= this.end();
    return this.result;
  }

  /** Ends whatever is still under way; the sound is kept. */
  discard(): void {
    // Must come first, because a stream that is aborted may still call back.
    this.attempt += 1;
    this.isClosed = true;
    this.letGo();
  }

  private log(text: string, level: 'info' | 'warn' = 'info'): void {
    this.dependencies.log?.(text, level);
  }

  /** Never rejects: an error becomes the segment's `failure`. */
  private async openStream(attempt: number): Promise<void> {
    const isCurrent = () => this.attempt === attempt;
    const failToConnect = (error: unknown) => {
      if (isCurrent()) this.fail({ ...failureOf('connect', error), isBreak: true });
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
      if (!token) return this.fail({ reason: 'connect: Error: no auth token', kind: 'no_token' });
      if (this.isClosed || this.failure !== null) return;

      const stream = createStream({
        url: dictationStreamUrl(getServerUrl()),
        token,
        log: this.dependencies.log,
        onSummary: (summary) => this.dependencies.reportBlockSummary?.({ ...summary, segment: this.index }),
        onText: (text) => {
          if (isCurrent()) this.showText(text);
        },
        onError: (error) => {
          if (isCurrent()) this.fail({ ...failureOf('stream', error), isBreak: true });
        },
      });
      this.stream = stream;
      for (const block of this.early) stream.pushPcm(block);
      this.early = [];
      stream.start().catch(failToConnect);
    } catch (error) {
      failToConnect(error);
    }
  }

  private showText(text: string): void {
    if (this.isClosed || this.failure !== null) return;
    if (!this.hasShownText && isJunkFirstPartial(text)) return;
    this.hasShownText = true;
    this.lastTextAt = this.clock.now();
    this.text = text;
    this.events.onText('words');
  }

  private async end(): Promise<SegmentResult> {
    if (this.isReconnecting) {
      this.failure ??= 'reconnect aborted on stop';
      this.discard();
      return { via: 'fallback', reason: this.failure };
    }
    const { connectWaitTimeoutMs: limitMs = DICTATION_CONNECT_WAIT_TIMEOUT_MS } = this.dependencies;
    const step = { name: 'connect wait', kind: 'connect_wait_timeout', limitMs } as const;
    try {
      if (this.connecting) await this.within(step, this.connecting);
    } catch (error) {
      this.attempt += 1;
      this.fail({ reason: errorText(error), kind: step.kind });
    }

    const result = this.stream && this.failure === null ? await this.finishStream(this.stream) : null;
    this.isClosed = true;
    if (!result) return { via: 'fallback', reason: this.failure ?? 'no stream' };
    const { text, firstTextMs, finishMs } = result;
    this.log(
      `[voice-asr] stream ok segment=${this.index} firstTextMs=${firstTextMs ?? 'none'} finishMs=${finishMs} len=${text.length}`,
    );
    this.text = text;
    this.pcm = [];
    this.events.onText('end');
    return { via: 'stream', ...result };
  }

  private async finishStream(stream: SegmentStream): Promise<DictationStreamResult | null> {
    try {
      const result = await stream.finish();
      // A stream may take back all that it showed. But an empty result is a failure while its text still stands.
      if (result.text || (this.hasShownText && !this.text)) return result;
      this.fail({ reason: 'empty stream result', kind: 'empty_result' });
    } catch (error) {
      this.fail(failureOf('finish', error));
    }
    return null;
  }

  /** Only the first failure of an attempt counts. */
  private fail({ reason, kind, closeCode = null, isBreak = false }: Failure): void {
    if (this.failure !== null || this.isClosed) return;
    this.failure = reason;
    try {
      this.dependencies.reportFailure?.({
        kind,
        phase: this.isFinishing ? 'stopping' : 'recording',
        segment: this.index,
        closeCode,
        segmentAudioMs: Math.round(this.lengthMs),
        sinceLastTextMs: this.lastTextAt === null ? null : Math.round(this.clock.now() - this.lastTextAt),
        sawText: this.hasShownText,
      });
    } catch {
      // A failed report must not end the take.
    }
    this.letGo();
    this.log(`[voice-asr] stream failed segment=${this.index}: ${reason}`, 'warn');
    if (isBreak && !this.isFinishing) this.events.onBroken(reason);
  }

  private letGo(): void {
    this.cancelReconnect?.();
    this.cancelReconnect = null;
    this.early = [];
    this.stream?.abort();
    this.stream = null;
  }

  /** Rejects when the step exceeds its limit. */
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

function failureOf(step: 'connect' | 'stream' | 'finish', error: unknown): Failure {
  const name = error instanceof Error ? `${error.name}: ` : '';
  const known = error instanceof DictationStreamError || error instanceof StreamingStepTimeout;
  return {
    reason: `${step}: ${name}${errorText(error)}`,
    kind: known ? error.kind : 'other',
    closeCode: error instanceof DictationStreamError ? error.closeCode : null,
  };
}
