/** Loops around one asynchronous step, which never runs twice at the same time, however often it is requested. */

import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

const RETRY_MIN_MS = 1_000;
const RETRY_MAX_MS = 30_000;

/**
 * Refreshes something whenever it may be outdated. A failed run is retried with growing delays, since nothing else may cause
 * another one.
 */
export class InvalidateSync {
  /** The requested run that has not begun. */
  private next: Promise<void> | null = null;
  /** The run that was requested last, begun or not. */
  private last: Promise<void> = Promise.resolve();
  private failures = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  private isResting = true;
  private isStopped = false;
  private readonly waitingForRest = new Set<() => void>();

  constructor(private readonly step: () => Promise<void>) {}

  /** Requests a run. It begins asynchronously, so that the caller can still prepare for it. */
  invalidate(): void {
    void this.invalidateAndAwait();
  }

  /** Resolves when a run that began after the call has ended. Never rejects. */
  invalidateAndAwait(): Promise<void> {
    if (this.isStopped) return Promise.resolve();
    this.isResting = false;
    clearTimeout(this.retry);
    if (!this.next) {
      this.next = this.last.then(() => this.run());
      this.last = this.next;
    }
    return this.next;
  }

  /** Resolves when nothing is left to do, retries included, or when the time is up. */
  awaitQueue(limitMs?: number): Promise<void> {
    if (this.isResting) return Promise.resolve();
    return new Promise((resolve) => {
      const end = () => {
        clearTimeout(timer);
        this.waitingForRest.delete(end);
        resolve();
      };
      const timer = limitMs === undefined ? undefined : setTimeout(end, limitMs);
      this.waitingForRest.add(end);
    });
  }

  /** Prevents any further run. */
  stop(): void {
    this.isStopped = true;
    clearTimeout(this.retry);
    this.rest();
  }

  private async run(): Promise<void> {
    this.next = null;
    if (this.isStopped) return;
    try {
      await this.step();
      this.failures = 0;
    } catch (error) {
      this.failures += 1;
      frontendLog(`Refresh failed (${this.failures}): ${errorText(error)}`, 'warn');
    }
    if (this.next || this.isStopped) return;
    if (this.failures === 0) this.rest();
    else this.retry = setTimeout(() => this.invalidate(), retryDelay(this.failures));
  }

  private rest(): void {
    this.isResting = true;
    for (const end of this.waitingForRest) end();
  }
}

/** Runs the step for the newest value. Of the values set during a run, only the last is used. */
export class ValueSync<T> {
  private next: { value: T } | null = null;
  private isRunning = false;

  constructor(private readonly step: (value: T) => Promise<void>) {}

  setValue(value: T): void {
    this.next = { value };
    if (!this.isRunning) void this.run();
  }

  private async run(): Promise<void> {
    this.isRunning = true;
    while (this.next) {
      const { value } = this.next;
      this.next = null;
      try {
        await this.step(value);
      } catch (error) {
        frontendLog(`Step failed: ${errorText(error)}`, 'warn');
      }
    }
    this.isRunning = false;
  }
}

function retryDelay(failures: number): number {
  return Math.min(RETRY_MIN_MS * 2 ** (failures - 1), RETRY_MAX_MS);
}
