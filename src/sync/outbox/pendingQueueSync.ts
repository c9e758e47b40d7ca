/** Keeps each session's outgoing messages in sync with the queue that its machine keeps. */
import { type Clock, systemClock } from '@/utils/clock';
import { InvalidateSync } from '../engine/invalidateSync';
import { sessionQueueList, type sessionQueueMessage } from '../ops/messageQueue';
import { storage } from '../store/storage';
import type { OutboxMessage } from '../submissions/outboxMessage';
import {
  addLocalSubmission,
  addRemembered,
  beginWithdrawal,
  forgetSubmission,
  markFailed,
  markInHostQueue,
  markSending,
  markUnconfirmed,
  mergeHostQueue,
  rollbackToQueued,
  type Submission,
  type SubmissionState,
} from '../submissions/submissions';
import { loadQueueCopy, saveQueueCopy } from './queueCopy';

/** A machine that has just gone to sleep still counts as connected, and its call fails only much later. */
const ANSWER_WITHIN_MS = 1_500;
/** A message that the agent has taken is in the transcript sooner than this. */
const MISSED_FOR_MS = 3_000;

type QueueAnswer = Awaited<ReturnType<typeof sessionQueueMessage>>;

/** Resolves with the ids whose messages are in the session's transcript. */
export type CanonicalProbe = (sessionId: string, ids: readonly string[]) => Promise<readonly string[]>;

export class PendingQueueSync {
  private readonly loops = new Map<string, InvalidateSync>();
  /** The newest read of each session's queue. It outlives the loop, since the submissions do. */
  private readonly readSeqs = new Map<string, number>();
  /** The newest read of each session whose answer was applied. */
  private readonly appliedSeqs = new Map<string, number>();
  /** Failed messages that the transcript was found not to contain. */
  private readonly neverArrived = new WeakSet<Submission>();
  /** The call that adds a message to each session's queue, while it runs. */
  private readonly additions = new Map<string, { readsWanted: number }>();
  private probe: CanonicalProbe | null = null;

  constructor(
    private readonly listQueue = sessionQueueList,
    private readonly clock: Clock = systemClock,
  ) {}

  setCanonicalProbe(probe: CanonicalProbe): void {
    this.probe = probe;
  }

  /** Requests a read of the queue. */
  invalidate(sessionId: string): void {
    const addition = this.additions.get(sessionId);
    if (addition) addition.readsWanted += 1;
    else if (sessionId) this.loop(sessionId).invalidate();
  }

  /**
   * Runs the call that adds a message to the machine's queue. Its answer contains the queue, which with images in it
   * may be large, and so serves as a read. The machine also sends a notice of the change before the answer: reads
   * wait until the answer has come, which then replaces the first read that was requested.
   */
  async add(sessionId: string, id: string, call: () => Promise<QueueAnswer>): Promise<QueueAnswer> {
    const isCurrent = this.whileNotStopped(sessionId);
    const readSeq = this.beginRead(sessionId);
    const addition = { readsWanted: 0 };
    this.additions.set(sessionId, addition);
    let isRead = false;
    try {
      const answer = await call();
      // A message that the agent has already isn't listed, and older machines may list none.
      isRead = answer.messages.some((message) => message.id === id);
      if (!isRead) addition.readsWanted += 1;
      else if (isCurrent()) void this.takeQueue(sessionId, answer.messages, readSeq, isCurrent);
      return answer;
    } finally {
      if (this.additions.get(sessionId) === addition) this.additions.delete(sessionId);
      if (addition.readsWanted > (isRead ? 1 : 0)) this.invalidate(sessionId);
    }
  }

  async invalidateAndAwait(sessionId: string): Promise<void> {
    if (sessionId) await this.loop(sessionId).invalidateAndAwait();
  }

  addLocal(sessionId: string, message: OutboxMessage, state: 'queued' | 'sending'): void {
    this.change(sessionId, (submissions) =>
      addLocalSubmission(submissions, message, state, this.currentSeq(sessionId)),
    );
  }

  beginWithdrawal(sessionId: string, id: string): void {
    this.change(sessionId, (submissions) => beginWithdrawal(submissions, id));
  }

  noteSending(sessionId: string, id: string): void {
    this.change(sessionId, (submissions) => markSending(submissions, id, this.currentSeq(sessionId)));
  }

  rollbackToQueued(sessionId: string, id: string): void {
    this.change(sessionId, (submissions) => rollbackToQueued(submissions, id));
  }

  noteInHostQueue(sessionId: string, id: string, inHostQueue: 'listed' | 'unsure'): void {
    const readSeq = this.currentSeq(sessionId);
    this.change(sessionId, (submissions) => markInHostQueue(submissions, id, readSeq, inHostQueue));
  }

  noteFailed(sessionId: string, id: string, reason?: string): void {
    this.change(sessionId, (submissions) => markFailed(submissions, id, reason));
  }

  noteUnconfirmed(sessionId: string, id: string): void {
    this.change(sessionId, (submissions) => markUnconfirmed(submissions, id));
  }

  noteForgotten(sessionId: string, id: string): void {
    this.change(sessionId, (submissions) => forgetSubmission(submissions, id, this.currentSeq(sessionId)));
  }

  /** Whether the message is known, in whatever state. */
  has(sessionId: string, id: string): boolean {
    return this.stateOf(sessionId, id) !== undefined;
  }

  stateOf(sessionId: string, id: string): SubmissionState | undefined {
    return submissionsOf(sessionId).find((submission) => submission.id === id)?.state;
  }

  currentSeq(sessionId: string): number {
    return this.readSeqs.get(sessionId) ?? 0;
  }

  /** The answer of a read that is under way changes nothing any more. */
  stop(sessionId: string): void {
    this.loops.get(sessionId)?.stop();
    this.loops.delete(sessionId);
  }

  private loop(sessionId: string): InvalidateSync {
    const running = this.loops.get(sessionId);
    if (running) return running;
    const loop = new InvalidateSync(() => this.read(sessionId));
    this.loops.set(sessionId, loop);
    return loop;
  }

  private whileNotStopped(sessionId: string): () => boolean {
    const loop = this.loop(sessionId);
    return () => this.loops.get(sessionId) === loop;
  }

  private beginRead(sessionId: string): number {
    const readSeq = this.currentSeq(sessionId) + 1;
    this.readSeqs.set(sessionId, readSeq);
    return readSeq;
  }

  /** A read that fails is not repeated: the many that ask for one will ask again. */
  private async read(sessionId: string): Promise<void> {
    const isCurrent = this.whileNotStopped(sessionId);
    const readSeq = this.beginRead(sessionId);
    // What waits there would otherwise seem lost for as long as the machine is away.
    const showCopy = () => {
      if (!isCurrent() || this.appliedSeqs.has(sessionId)) return;
      const arrived = storage.getState().sessionMessages.get(sessionId)?.reducerState.messageIds;
      const waiting = loadQueueCopy(sessionId).filter(({ id }) => !arrived?.has(id));
      this.change(sessionId, (submissions) => addRemembered(submissions, waiting));
    };
    const cancelShowing = this.clock.after(ANSWER_WITHIN_MS, showCopy);
    const queue = await this.listQueue(sessionId)
      .catch(() => null)
      .finally(cancelShowing);
    if (!queue) showCopy();
    else if (isCurrent()) await this.takeQueue(sessionId, queue, readSeq, isCurrent);
  }

  private async takeQueue(
    sessionId: string,
    queue: readonly OutboxMessage[],
    readSeq: number,
    isCurrent: () => boolean,
  ): Promise<void> {
    // A later read has been applied already.
    if (readSeq < (this.appliedSeqs.get(sessionId) ?? 0)) return;
    const isFirst = !this.appliedSeqs.has(sessionId);
    this.appliedSeqs.set(sessionId, readSeq);
    const missedBefore = submissionsOf(sessionId).filter(({ inHostQueue }) => inHostQueue === 'missed');
    this.change(sessionId, (submissions) => mergeHostQueue(submissions, queue, readSeq));
    // Where the answer changes nothing here, the copy of an earlier run would stay.
    if (isFirst) saveQueueCopy(sessionId, submissionsOf(sessionId));

    const listed = new Set(queue.map(({ id }) => id));
    const probed = submissionsOf(sessionId).filter(
      (submission) => this.mayHaveArrived(submission) && !listed.has(submission.id),
    );
    if (probed.length === 0 || !this.probe) return;
    const ids = probed.map(({ id }) => id);
    const arrived = await this.probe(sessionId, ids).catch(() => null);
    if (!arrived || !isCurrent()) return;
    for (const submission of submissionsOf(sessionId)) {
      // The answer may be older than what happened to a message meanwhile: the next read checks it again.
      if (!probed.includes(submission)) continue;
      const { id, state, inHostQueue, changedAtRead = 0 } = submission;
      if (arrived.includes(id)) this.noteForgotten(sessionId, id);
      else if (state !== 'queued') this.neverArrived.add(submission);
      else if (changedAtRead >= readSeq) continue;
      // The removal took effect after all, and nothing would send the message any more.
      else if (inHostQueue === 'unsure') this.noteFailed(sessionId, id);
      // It was withdrawn on another device, which has its words.
      else if (missedBefore.some((missed) => missed.id === id)) this.noteForgotten(sessionId, id);
    }
    // Nothing else might ask again about a message that was withdrawn elsewhere.
    if (!hasMissed(sessionId)) return;
    this.clock.after(MISSED_FOR_MS, () => {
      if (isCurrent() && hasMissed(sessionId)) this.invalidate(sessionId);
    });
  }

  /** A failed message may have arrived with only the answer lost, and its record may be older than the newest page. */
  private mayHaveArrived(submission: Submission): boolean {
    const isGivenUp = submission.state === 'failed' || submission.state === 'unconfirmed';
    return submission.state === 'queued' || (isGivenUp && !this.neverArrived.has(submission));
  }

  private change(
    sessionId: string,
    transition: (submissions: readonly Submission[] | undefined) => readonly Submission[],
  ): void {
    const { sessionSubmissions, applySubmissions } = storage.getState();
    applySubmissions(sessionId, transition(sessionSubmissions.get(sessionId)));
  }
}

export const pendingQueueSync = new PendingQueueSync();

/** Whether the session has messages from here that are not done with. */
export function hasLocalSubmissions(sessionId: string): boolean {
  return submissionsOf(sessionId).some(({ state }) => state !== 'forgotten');
}

function hasMissed(sessionId: string): boolean {
  return submissionsOf(sessionId).some(({ inHostQueue }) => inHostQueue === 'missed');
}

function submissionsOf(sessionId: string): readonly Submission[] {
  return storage.getState().sessionSubmissions.get(sessionId) ?? [];
}
