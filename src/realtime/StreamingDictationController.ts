/**
 * One take of dictation. It is cut into segments, which are recognised while they are spoken; what their streams could not
 * recognise is uploaded at the end.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { DictationSegment, type SegmentDependencies } from './DictationSegment';
import { joinSegmentTexts } from './joinSegmentTexts';
import { mergeStreamedWithUpload } from './mergeStreamedWithUpload';
import type { PcmChunkBuffer } from './pcmChunks';
import { blockRms, shouldRollSegment } from './segmentRules';

const DICTATION_SEGMENT_SOFT_MS = 280_000;
const DICTATION_SEGMENT_HARD_MS = 290_000;
const DICTATION_STREAM_RECONNECT_DELAY_MS = 600;
/** Consecutive attempts without a word in between. */
const DICTATION_STREAM_MAX_RECONNECTS = 5;

export type StreamingDictationDependencies = SegmentDependencies & {
  /** Called once, when the take begins. */
  isEnabled(): boolean;
  /** Receives the text of the whole take so far. */
  onInterim(text: string): void;
  /** A new segment began, because the last one was long enough or its stream broke. */
  onRollover?(index: number): void;
  segmentSoftMs?: number;
  segmentHardMs?: number;
  reconnectDelayMs?: number;
  maxReconnectAttempts?: number;
};

/** Transcribes the sound of one segment; `whole` when that is the whole take. */
export type UploadSegment = (segment: PcmChunkBuffer & { whole: boolean }) => Promise<string>;

type StreamingTakeResult =
  | { via: 'stream'; text: string; firstTextMs: number | null; finishMs: number }
  | { via: 'upload'; text: string; reason: string };

export class StreamingDictationController {
  private readonly clock: Clock;
  private readonly segments: DictationSegment[] = [];
  private readonly uploadedTexts = new Map<DictationSegment, string>();
  /** Streaming is switched off for this take. */
  private disabled = false;
  /** The stop has begun: there is no more sound to come. */
  private ending = false;
  private closed = false;
  private reconnectAttempts = 0;
  private shownText = '';

  constructor(private readonly dependencies: StreamingDictationDependencies) {
    this.clock = dependencies.clock ?? systemClock;
  }

  get segmentCount(): number {
    return this.segments.length;
  }

  get totalSamples(): number {
    return this.segments.reduce((sum, { samples }) => sum + samples, 0);
  }

  /** The failure of the first segment that has one. */
  get failed(): string | null {
    return this.segments.find(({ failure }) => failure !== null)?.failure ?? null;
  }

  get current(): DictationSegment | null {
    return this.segments[this.segments.length - 1] ?? null;
  }

  begin(): void {
    this.disabled = !this.dependencies.isEnabled();
    this.openSegment();
  }

  /** Keeps the block itself, which must not change any more. */
  push(block: Int16Array): void {
    const segment = this.current;
    if (this.ending || !segment) return;
    segment.push(block);

    const { segmentSoftMs = DICTATION_SEGMENT_SOFT_MS, segmentHardMs = DICTATION_SEGMENT_HARD_MS } =
      this.dependencies;
    const limits = { softMs: segmentSoftMs, hardMs: segmentHardMs };
    // A stream that fails on the block has opened the next segment already.
    if (segment.isFinishing || !shouldRollSegment(segment.lengthMs, blockRms(block), limits)) return;
    void segment.finish();
    const next = this.openSegment();
    this.log(`[voice-asr] stream rollover → segment ${next.index} after ${Math.round(segment.lengthMs)}ms`);
    this.dependencies.onRollover?.(next.index);
  }

  /** Rejects only if `upload` does, and may then be called again: segments that have a text keep it. */
  async end(upload: UploadSegment): Promise<StreamingTakeResult> {
    const startedAt = this.clock.now();
    if (this.segments.length === 0) this.begin();
    this.ending = true;
    const last = this.current;
    if (last && this.segments.length > 1 && last.samples === 0 && !last.isFinishing) {
      last.discard();
      this.segments.pop();
    }
    const results = await Promise.all(this.segments.map((segment) => segment.finish()));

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
      texts.push(await this.uploadSegment(segment, reason, { upload, whole, startedAt }));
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
      segment.discard();
      segment.pcm = [];
    }
  }

  private log(text: string, level: 'info' | 'warn' = 'info'): void {
    this.dependencies.log?.(text, level);
  }

  private openSegment(delayMs = 0): DictationSegment {
    const segment: DictationSegment = new DictationSegment(this.segments.length, this.dependencies, {
      onText: (cause) => {
        if (cause === 'words') this.reconnectAttempts = 0;
        this.emit();
      },
      onBroken: (reason) => this.reconnect(segment, reason),
    });
    this.segments.push(segment);
    if (this.disabled) segment.failure = 'disabled';
    else segment.connect(delayMs);
    return segment;
  }

  private emit(): void {
    const text = joinSegmentTexts(this.segments.map((segment) => segment.text));
    if (this.closed || !text || text === this.shownText) return;
    this.shownText = text;
    this.dependencies.onInterim(text);
  }

  private reconnect(segment: DictationSegment, reason: string): void {
    const {
      maxReconnectAttempts = DICTATION_STREAM_MAX_RECONNECTS,
      reconnectDelayMs: delayMs = DICTATION_STREAM_RECONNECT_DELAY_MS,
    } = this.dependencies;
    if (this.reconnectAttempts >= maxReconnectAttempts) return;
    this.reconnectAttempts += 1;
    const attempt = `attempt=${this.reconnectAttempts}/${maxReconnectAttempts} in ${delayMs}ms`;
    if (!segment.hasShownText) {
      segment.replay(delayMs);
      this.log(
        `[voice-asr] network/stream drop before interim text; replaying segment=${segment.index} ${attempt}`,
      );
      return;
    }
    segment.freeze(reason);
    const next = this.openSegment(delayMs);
    this.log(
      `[voice-asr] network/stream drop after interim text; froze segment=${segment.index} (${segment.samples} samples) and opened segment=${next.index} ${attempt}`,
    );
    this.dependencies.onRollover?.(next.index);
  }

  private async uploadSegment(
    segment: DictationSegment,
    reason: string,
    { upload, whole, startedAt }: { upload: UploadSegment; whole: boolean; startedAt: number },
  ): Promise<string> {
    const known = this.uploadedTexts.get(segment);
    if (known !== undefined) return known;
    if (reason !== 'disabled') {
      this.log(
        `[voice-asr] stream unavailable (${reason}) segment=${segment.index}; falling back to upload`,
        'warn',
      );
    }
    const { pcm: chunks, samples: sampleCount } = segment;
    const uploaded = sampleCount > 0 || whole ? await upload({ chunks, sampleCount, whole }) : '';
    const text = segment.text ? mergeStreamedWithUpload(segment.text, uploaded) : uploaded;
    this.uploadedTexts.set(segment, text);
    segment.pcm = [];
    const tookMs = Math.round(this.clock.now() - startedAt);
    this.log(`[voice-asr] upload fallback done in ${tookMs}ms len=${text.length}`);
    return text;
  }
}
