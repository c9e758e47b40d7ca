/**
 * How far each message of a session has got between the composer and the transcript.
 *
 * The machine's queue is read again and again while messages come and go, and an answer may be older than what was done
 * here meanwhile. The reads are therefore numbered, and each change notes the newest one begun: only a later read can
 * know of the change.
 */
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
  /** The newest read of the machine's queue begun when the message was last added, sent or forgotten. */
  changedAtRead?: number;
  /**
   * Set on a queued message. "listed": the last read of the machine's queue contained it. "missed": the last read no
   * longer did. "unsure": a removal got no answer, so it may be gone from there. "remembered": an earlier run of the app
   * saw it there, and the device has kept its words, but not its images.
   */
  inHostQueue?: 'listed' | 'missed' | 'unsure' | 'remembered';
};

/** Whether only this device has the message, and is about to hand it over. */
export function isOnItsWay({ state, inHostQueue }: Submission): boolean {
  return state === 'sending' || (state === 'queued' && !inHostQueue);
}

type Submissions = readonly Submission[];

const NONE: Submissions = [];

/** Adds the message at the end; one that is there already gets the new state and payload in its place. */
export function addLocalSubmission(
  submissions: Submissions = NONE,
  message: OutboxMessage,
  state: 'queued' | 'sending',
  readSeq: number,
): Submissions {
  const added: Submission = { id: message.id, state, payload: message, changedAtRead: readSeq };
  return submissions.some(({ id }) => id === message.id)
    ? submissions.map((submission) => (submission.id === message.id ? added : submission))
    : [...submissions, added];
}

/** Only a message that waits can be taken back. */
export function beginWithdrawal(submissions: Submissions = NONE, id: string): Submissions {
  const isQueued = submissions.some((submission) => submission.id === id && submission.state === 'queued');
  return isQueued ? move(submissions, id, 'withdrawing') : submissions;
}

export function markSending(submissions: Submissions = NONE, id: string, readSeq: number): Submissions {
  return move(submissions, id, 'sending', { changedAtRead: readSeq });
}

export function rollbackToQueued(submissions: Submissions = NONE, id: string): Submissions {
  return move(submissions, id, 'queued');
}

/** The machine answered that the message is in its queue, or gave no answer to a removal. */
export function markInHostQueue(
  submissions: Submissions = NONE,
  id: string,
  readSeq: number,
  inHostQueue: 'listed' | 'unsure',
): Submissions {
  return move(submissions, id, 'queued', { changedAtRead: readSeq, inHostQueue });
}

export function markFailed(submissions: Submissions = NONE, id: string, reason?: string): Submissions {
  return move(submissions, id, 'failed', { failureReason: reason });
}

export function markUnconfirmed(submissions: Submissions = NONE, id: string): Submissions {
  return move(submissions, id, 'unconfirmed');
}

/** The mark stays until a later read no longer lists the message, so that no read brings it back. */
export function forgetSubmission(submissions: Submissions = NONE, id: string, readSeq: number): Submissions {
  return move(submissions, id, 'forgotten', { changedAtRead: readSeq });
}

/** Applies a read of the machine's queue: the messages that wait there, in their order. */
export function mergeHostQueue(
  submissions: Submissions = NONE,
  hostQueue: readonly OutboxMessage[],
  readSeq: number,
): Submissions {
  const listed = new Map(hostQueue.map((message) => [message.id, message]));
  const known = new Set(submissions.map(({ id }) => id));
  const merged = submissions.flatMap(
    (submission) => afterRead(submission, listed.get(submission.id), readSeq) ?? [],
  );
  for (const [id, payload] of listed) {
    if (!known.has(id)) merged.push({ id, state: 'queued', payload, inHostQueue: 'listed' });
  }

  // The messages that wait there are sorted among themselves; all others stay where they are.
  const waiting = new Map(
    merged
      .filter(({ id, inHostQueue }) => inHostQueue === 'listed' && listed.has(id))
      .map((one) => [one.id, one]),
  );
  const queue = [...listed.keys()].flatMap((id) => waiting.get(id) ?? []);
  const ordered = merged.map((one) => (waiting.has(one.id) ? (queue.shift() ?? one) : one));

  const isSame = ordered.length === submissions.length && ordered.every((one, at) => one === submissions[at]);
  return isSame ? submissions : ordered;
}

/** Adds what waited in the machine's queue before a restart of the app, until the machine can be asked. */
export function addRemembered(
  submissions: Submissions = NONE,
  hostQueue: readonly OutboxMessage[],
): Submissions {
  const missing = hostQueue.filter(({ id }) => !submissions.some((submission) => submission.id === id));
  if (missing.length === 0) return submissions;
  const remembered = missing.map(
    (payload): Submission => ({ id: payload.id, state: 'queued', payload, inHostQueue: 'remembered' }),
  );
  return [...remembered, ...submissions];
}

export function queuedPayloads(submissions: Submissions = NONE): OutboxMessage[] {
  return submissions.filter(({ state }) => state === 'queued').map(({ payload }) => payload);
}

/** The message after a read; null when there is nothing left to remember. */
function afterRead(
  submission: Submission,
  listed: OutboxMessage | undefined,
  readSeq: number,
): Submission | null {
  if ((submission.changedAtRead ?? 0) >= readSeq) return submission;
  switch (submission.state) {
    case 'withdrawing':
    case 'sending':
      return submission; // The call under way decides.
    case 'forgotten':
      return listed ? submission : null;
    case 'failed':
    case 'unconfirmed':
      // It has arrived after all. Left as it is, it would be sent again, and the agent would get it twice.
      return listed ? waitingOnHost(submission, listed) : submission;
    case 'queued':
      if (submission.inHostQueue === 'remembered') {
        const { id, payload } = submission;
        return listed
          ? { id, state: 'queued', payload: listed, inHostQueue: 'listed' }
          : { id, state: 'forgotten', payload };
      }
      if (listed) return waitingOnHost(submission, listed);
      // As long as the machine has never listed it, this device may be the only one to have it.
      if (!submission.inHostQueue) return submission;
      // The agent took it, and its row is about to come; or it was withdrawn on another device, and none will.
      if (submission.inHostQueue === 'listed') return { ...submission, inHostQueue: 'missed' };
      // A message that was written here stays until the transcript has been checked as well.
      return submission.changedAtRead === undefined ? null : submission;
  }
}

function waitingOnHost(submission: Submission, listed: OutboxMessage): Submission {
  const isEdited = submission.payload.text !== listed.text;
  if (submission.state === 'queued' && submission.inHostQueue === 'listed' && !isEdited) return submission;
  return {
    id: submission.id,
    state: 'queued',
    // The device's own copy has previews that the machine's may lack.
    payload: isEdited ? listed : submission.payload,
    changedAtRead: submission.changedAtRead,
    inHostQueue: 'listed',
  };
}

/** A forgotten message stays forgotten: late answers must not show it again. */
function move(
  submissions: Submissions,
  id: string,
  state: SubmissionState,
  details: Pick<Submission, 'changedAtRead' | 'failureReason' | 'inHostQueue'> = {},
): Submissions {
  const current = submissions.find((submission) => submission.id === id);
  if (!current || current.state === 'forgotten') return submissions;
  const { payload, changedAtRead } = current;
  const next: Submission = { id, state, payload, changedAtRead, ...details };
  const isSame =
    current.state === state &&
    current.changedAtRead === next.changedAtRead &&
    current.failureReason === next.failureReason &&
    (!details.inHostQueue || current.inHostQueue === details.inHostQueue);
  return isSame ? submissions : submissions.map((submission) => (submission === current ? next : submission));
}
