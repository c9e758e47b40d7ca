/** How far each message of a session has got between the composer and the transcript. */
import type { OutboxMessage } from './outboxMessage';

/**
 * "forgotten" marks a message that is done with: its row is in the transcript, or it was withdrawn.
 * "unconfirmed" was accepted by the machine and then not seen in the transcript.
 */
export type SubmissionState = 'queued' | 'withdrawing' | 'sending' | 'failed' | 'unconfirmed' | 'forgotten';

export type Submission = {
  id: string;
  state: SubmissionState;
  payload: OutboxMessage;
  failureReason?: string;
};
