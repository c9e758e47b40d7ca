/** One connection of streamed speech recognition. It carries one segment of a dictation and is used once. */
import { type Clock, systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { asJsonObject, parseJson } from '@/utils/json';
import {
  blockSummaryHasProblem,
  blockSummaryLine,
  type DictationBlockCounts,
  type DictationBlockSummary,
  emptyBlockCounts,
  summarizeDictationBlocks,
} from './dictationBlocks';
import {
  type CreateDictationSocket,
  createDictationSocket,
  type DictationSocket,
  encodeBlockFrame,
} from './dictationSocket';

const DICTATION_STREAM_CONNECT_TIMEOUT_MS = 6000;
const DICTATION_STREAM_FINISH_TIMEOUT_MS = 8000;
/** An error is followed by a close event, which says more about the reason. */
const CLOSE_AFTER_ERROR_MS = 50;
const CLOSE_NORMALLY = 1000;

export type DictationStreamFailure =
  'other' | 'connect_timeout' | 'socket_error' | 'socket_close' | 'finish_timeout' | 'server_error';

export class DictationStreamError extends Error {
  override name = 'DictationStreamError';

  constructor(
    message: string,
    readonly kind: DictationStreamFailure,
    readonly closeCode: number | null = null,
  ) {
    super(message);
  }
}

export type DictationLog = (text: string, level: 'info' | 'warn') => void;

export type DictationStreamOptions = {
  url: string;
  /** Sent in the first message, so that no log of addresses contains it. */
  token: string;
  sampleRate?: number;
  /** Whether the server tidies up what it recognises. */
  polish?: boolean;
  connectTimeoutMs?: number;
  finishTimeoutMs?: number;
  /** Receives all that was recognised so far, whenever it changes. */
  onText?(text: string): void;
  /** Called once, when the stream fails. */
  onError?(error: DictationStreamError): void;
  onSummary?(summary: DictationBlockSummary): void;
  log?: DictationLog;
  createSocket?: CreateDictationSocket;
  clock?: Clock;
};

export type DictationStreamResult = {
  text: string;
  /** From the start to the first words; null when there were none. */
  firstTextMs: number | null;
  /** From the request to end the stream to its end. */
  finishMs: number;
};

type Waiter<T> = { resolve(value: T): void; reject(error: Error): void };
type QueuedBlock = { block: Int16Array<ArrayBuffer>; late: boolean };

export function dictationStreamUrl(serverUrl: string): string {
  const socketUrl = serverUrl.replace(/\/+$/, '').replace(/^http(s?):\/\//i, (_, s: string) => {
    return `ws${s.toLowerCase()}://`;
  });
  return `${socketUrl}/v1/voice/dictation/stream`;
}

function composeStreamText(finals: readonly string[], interim: string): string {
  return (finals.join('') + interim).trim();
}

export class DictationStream {
  private readonly clock: Clock;
  private readonly counts = emptyBlockCounts();
  private readonly finals: string[] = [];
  private readonly timers: (() => void)[] = [];
  private socket: DictationSocket | null = null;
  private interim = '';
  private shownText = '';
  private queue: QueuedBlock[] = [];
  private isReady = false;
  private hasEnded = false;
  private isNumbered = false;
  private nextSeq = 0;
  private isSummarized = false;
  private startedAt = 0;
  private firstTextAt: number | null = null;
  private failure: DictationStreamError | null = null;
  private result: { text: string; firstTextMs: number | null } | null = null;
  private started: Waiter<void> | null = null;
  private finished: (Waiter<DictationStreamResult> & { requestedAt: number }) | null = null;

  constructor(private readonly options: DictationStreamOptions) {
    this.clock = options.clock ?? systemClock;
  }

  get error(): DictationStreamError | null {
    return this.failure;
  }

  stats(): DictationBlockCounts {
    return { ...this.counts };
  }

  currentText(): string {
    return composeStreamText(this.finals, this.interim);
  }

  /** Resolves when the server is ready for sound. */
  start(): Promise<void> {
    const { url, createSocket = createDictationSocket } = this.options;
    const { connectTimeoutMs = DICTATION_STREAM_CONNECT_TIMEOUT_MS } = this.options;
    this.startedAt = this.clock.now();
    return new Promise((resolve, reject) => {
      this.started = { resolve, reject };
      try {
        this.socket = createSocket(url, {
          onOpen: () => this.sendStart(),
          onMessage: (data) => this.receive(data),
          onError: () =>
            this.after(CLOSE_AFTER_ERROR_MS, () =>
              this.fail('dictation stream socket error', 'socket_error'),
            ),
          onClose: (code) => {
            if (!this.hasEnded) this.failClosed(code);
          },
        });
      } catch (error) {
        return this.fail(errorText(error), 'other');
      }
      this.after(connectTimeoutMs, () => {
        if (!this.isReady) this.fail('dictation stream connect timeout', 'connect_timeout');
      });
    });
  }

  /** Copies the block, so its buffer may be used again. */
  pushPcm(block: Int16Array): void {
    this.counts.pushed += 1;
    // The server ended the stream by itself while there is more sound: whoever waits for the text must learn that.
    if (this.result && !this.finished) this.failClosed(null);
    if (this.failure) {
      this.counts.droppedAfterFail += 1;
    } else if (this.hasEnded || this.finished) {
      this.counts.droppedAfterFinish += 1;
    } else {
      const late = this.isReady && !this.socket?.isOpen();
      if (late) this.counts.queuedNotOpen += 1;
      this.queue.push({ block: new Int16Array(block), late });
      if (this.isReady) this.flush();
    }
  }

  /** Ends the segment and gives its text. */
  finish(): Promise<DictationStreamResult> {
    const { finishTimeoutMs = DICTATION_STREAM_FINISH_TIMEOUT_MS } = this.options;
    return new Promise((resolve, reject) => {
      if (this.failure) return reject(this.failure);
      if (this.result) return resolve({ ...this.result, finishMs: 0 });
      this.finished = { resolve, reject, requestedAt: this.clock.now() };
      this.after(finishTimeoutMs, () => this.fail('dictation stream finish timeout', 'finish_timeout'));
      if (this.isReady) this.sendStop();
    });
  }

  /** Drops the stream. No callback runs afterwards, and its promises stay pending. */
  abort(): void {
    this.end();
    this.queue = [];
    this.close();
    this.socket = null;
  }

  private sendStart(): void {
    if (this.hasEnded) return;
    const { token, sampleRate = 16_000, polish = true } = this.options;
    this.socket?.send(JSON.stringify({ type: 'start', token, sampleRate, polish, seq: true }));
  }

  private receive(data: unknown): void {
    if (this.hasEnded || typeof data !== 'string') return;
    const message = asJsonObject(parseJson(data));
    switch (message.type) {
      case 'ready':
        this.isReady = true;
        this.isNumbered = message.seq === true;
        this.flush();
        this.started?.resolve();
        if (this.finished) this.sendStop();
        break;
      case 'partial':
        this.interim = asText(message.text);
        this.showText();
        break;
      case 'final':
        this.finals.push(asText(message.text));
        this.interim = '';
        this.showText();
        break;
      case 'done':
        this.complete(message);
        break;
      case 'error':
        this.fail(asText(message.error) || 'dictation stream error', 'server_error');
        break;
    }
  }

  /** Blocks are sent in order, so one that can't be sent yet holds back the later ones. */
  private flush(): void {
    const { socket } = this;
    let written = 0;
    for (const { block, late } of this.queue) {
      if (!socket?.isOpen()) break;
      if (this.isNumbered) socket.send(encodeBlockFrame(this.nextSeq++, block));
      else socket.send(new Uint8Array(block.buffer));
      written += 1;
      if (late) this.counts.resent += 1;
    }
    this.counts.sent += written;
    this.queue.splice(0, written);
  }

  /** Sends no stop before all blocks are sent. If that never happens, the timeout ends the wait. */
  private sendStop(): void {
    this.flush();
    if (this.queue.length > 0 || !this.socket?.isOpen()) return;
    this.socket.send(
      JSON.stringify(this.isNumbered ? { type: 'stop', blocks: this.counts.sent } : { type: 'stop' }),
    );
  }

  private showText(): void {
    const text = this.currentText();
    if (text) this.firstTextAt ??= this.clock.now();
    if (text === this.shownText) return;
    this.shownText = text;
    this.options.onText?.(text);
  }

  private complete({ text, blocks }: Record<string, unknown>): void {
    const whole = typeof text === 'string' ? text.trim() : '';
    const result = {
      text: whole || composeStreamText(this.finals, ''),
      firstTextMs: this.firstTextAt === null ? null : Math.round(this.firstTextAt - this.startedAt),
    };
    this.result = result;
    this.end();
    this.summarize(blocks);
    this.close();
    const { finished } = this;
    finished?.resolve({ ...result, finishMs: Math.round(this.clock.now() - finished.requestedAt) });
  }

  private failClosed(code: number | null): void {
    const suffix = code === null ? '' : ` (code ${code})`;
    this.fail(`dictation stream closed unexpectedly${suffix}`, 'socket_close', code);
  }

  /** Only the first failure counts. */
  private fail(message: string, kind: DictationStreamFailure, closeCode: number | null = null): void {
    if (this.failure) return;
    const error = new DictationStreamError(message, kind, closeCode);
    this.failure = error;
    this.end();
    this.summarize(undefined);
    this.queue = [];
    this.close();
    this.started?.reject(error);
    this.finished?.reject(error);
    this.options.onError?.(error);
  }

  private end(): void {
    this.hasEnded = true;
    for (const cancel of this.timers.splice(0)) cancel();
  }

  private close(): void {
    try {
      this.socket?.close(CLOSE_NORMALLY);
    } catch {
      // It was closed already, or never open.
    }
  }

  private after(delayMs: number, run: () => void): void {
    if (!this.hasEnded) this.timers.push(this.clock.after(delayMs, run));
  }

  private summarize(report: unknown): void {
    if (this.isSummarized) return;
    this.isSummarized = true;
    const summary = summarizeDictationBlocks(
      {
        ...this.counts,
        seq: this.isNumbered,
        unsent: this.queue.length,
        socketUnsent: this.socket?.unsent() ?? 0,
      },
      report,
    );
    const { log, onSummary } = this.options;
    log?.(blockSummaryLine(summary), blockSummaryHasProblem(summary) ? 'warn' : 'info');
    try {
      onSummary?.(summary);
    } catch {
      // A failed report must not keep the text from arriving.
    }
  }
}

function asText(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}
