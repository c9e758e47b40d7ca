/**
 * Reports to the server which sessions this client shows, until the server confirms it. Only the newest report counts:
 * an answer to an older one is ignored.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { isJsonObject } from '@/utils/json';
import { createListeners } from '@/utils/listeners';
import type { ApiSocket } from '../apiSocket';

/** The server accepts such reports. */
export const SESSION_INTEREST_CAPABILITY = 'session-interest.v1';

const ACKNOWLEDGEMENT_TIMEOUT_MS = 1_500;
const RETRY_DELAYS_MS: readonly number[] = [1_000, 2_000, 4_000, 8_000];

export type Interest = {
  sessionIds: readonly string[];
  /** The machines that can continue a transcript from a position. */
  relayCopyMachineIds: readonly string[];
};

export type SessionInterestStatus = 'idle' | 'pending' | 'acked' | 'failed';
type StatusListener = (status: SessionInterestStatus) => void;

export class InterestReport {
  private currentStatus: SessionInterestStatus = 'idle';
  private readonly statusListeners = createListeners<[SessionInterestStatus]>('session interest');
  /** The report that the server has confirmed, or is being sent. */
  private reported: string | null = null;
  private sequence = 0;
  private failures = 0;
  /** Ends the wait for an answer, or for the next attempt. */
  private endWait = () => {};

  constructor(
    private readonly socket: Pick<ApiSocket, 'emitWithOptionalAck' | 'hasServerCapability'>,
    private readonly clock: Clock = systemClock,
  ) {}

  get status(): SessionInterestStatus {
    return this.currentStatus;
  }

  onStatusChange(listener: StatusListener): () => void {
    return this.statusListeners.subscribe(listener);
  }

  publish(interest: Interest): void {
    if (!this.socket.hasServerCapability(SESSION_INTEREST_CAPABILITY)) return;
    if (JSON.stringify(interest) === this.reported) return;
    this.failures = 0;
    this.send(interest);
  }

  /** Called when the server may have lost the report. */
  forget(): void {
    this.sequence += 1;
    this.reported = null;
    this.endWait();
  }

  /** Called when there is no connection on which an answer could arrive. */
  clear(): void {
    this.forget();
    this.setStatus('idle');
  }

  private send(interest: Interest): void {
    this.forget();
    const report = JSON.stringify(interest);
    const sending = this.sequence;
    const isSent = this.socket.emitWithOptionalAck('session-interest', interest, (answer) => {
      if (sending !== this.sequence) return;
      if (isRefusal(answer)) {
        this.fail(interest);
        return;
      }
      // A late answer makes the next attempt unnecessary.
      this.endWait();
      this.reported = report;
      this.setStatus('acked');
    });
    if (!isSent) {
      this.setStatus('idle');
      return;
    }
    this.reported = report;
    this.endWait = this.clock.after(ACKNOWLEDGEMENT_TIMEOUT_MS, () => this.fail(interest));
    this.setStatus('pending');
  }

  private fail(interest: Interest): void {
    this.endWait();
    this.reported = null;
    const delayMs = RETRY_DELAYS_MS[this.failures];
    this.failures += 1;
    if (delayMs !== undefined) this.endWait = this.clock.after(delayMs, () => this.send(interest));
    this.setStatus('failed');
  }

  private setStatus(status: SessionInterestStatus): void {
    if (status === this.currentStatus) return;
    this.currentStatus = status;
    this.statusListeners.emit(status);
  }
}

function isRefusal(answer: unknown): boolean {
  return isJsonObject(answer) && answer.ok === false;
}
