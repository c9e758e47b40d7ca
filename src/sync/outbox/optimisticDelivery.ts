/**
 * Shows each outgoing message in the transcript from the moment it is sent, and keeps what its bubble says of the
 * delivery honest until the machine's own record, which has the same id, takes the bubble's place.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { storage } from '../store/storage';
import { composeOutboxMessage, type OutboxMessage } from '../submissions/outboxMessage';
import { buildOutboxSendPayload, readSentText } from '../submissions/sendPayload';
import type { Submission } from '../submissions/submissions';
import type { MessageMeta } from '../transcript/records/messageMeta';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { userRowContent } from '../transcript/reducer/reducerRows';
import type { ReducerMessage } from '../transcript/reducer/reducerTypes';
import type { PendingQueueSync } from './pendingQueueSync';
import { timeOfNext, timeWritten, type UserRecord, userContent, userRecord } from './userRecord';

/** How long a message may go without a sign of its arrival. */
export const ACK_TIMEOUT_MS = 30_000;
/** How long the record of an accepted message may be missing, before each further check. */
export const ACCEPTED_RECONCILE_BACKOFF_MS: readonly number[] = [60_000, 120_000];

type Delivery = Pick<MessageMeta, 'deliveryState' | 'deliveryError'>;
type DeliveryState = NonNullable<Delivery['deliveryState']>;

/** Brings the transcript up to date. Gives the message's own record when the machine has it. */
export type VerifyDelivery = (sessionId: string, id: string) => Promise<NormalizedMessage | undefined>;

/** One message's wait for its record. */
type Watch = { endPause: () => void };

export class OptimisticDelivery {
  private readonly watches = new Map<string, Watch>();
  /** The messages that the machine says it has. */
  private readonly accepted = new Set<string>();
  /** The messages that were sent past the machine's queue, in their final form, until their records come. */
  private readonly direct = new Map<string, UserRecord>();

  constructor(
    private readonly submissions: PendingQueueSync,
    private readonly verify: VerifyDelivery,
    private readonly clock: Clock = systemClock,
  ) {}

  /** Brings the bubbles in line with the session's submissions. Where a page took them away, they come back. */
  projectSubmissions(sessionId: string, submissions: readonly Submission[]): void {
    for (const submission of submissions) {
      const { id, state } = submission;
      if (state === 'sending') this.watch(sessionId, id);
      else this.endWatch(sessionId, id);
      switch (state) {
        case 'queued':
        case 'withdrawing':
        case 'forgotten': {
          const direct = this.direct.get(keyOf(sessionId, id));
          this.direct.delete(keyOf(sessionId, id));
          // It looks like a record of the machine's, which would stay.
          if (direct && state !== 'forgotten')
            write(sessionId, withDelivery(direct, { deliveryState: 'sending' }));
          storage.getState().removeOptimisticUserMessage(sessionId, id);
          break;
        }
        case 'sending':
        case 'failed':
        case 'unconfirmed':
          this.showBubble(sessionId, submission, state);
      }
    }
  }

  /** The machine has the message; its record may take longer. */
  noteAccepted(sessionId: string, id: string): void {
    // It was given up, or shown as waiting, while the answer was still on its way.
    const state = this.submissions.stateOf(sessionId, id);
    if (state === 'failed' || state === 'queued') this.submissions.noteSending(sessionId, id);
    // The record may have come before the answer: then nothing is waited for.
    if (this.submissions.stateOf(sessionId, id) === 'sending') this.accepted.add(keyOf(sessionId, id));
  }

  /** Called with records before they are written: settles the messages whose own records are among them. */
  onUpsert(sessionId: string, records: readonly NormalizedMessage[]): void {
    for (const record of records) {
      if (record.role !== 'user' || record.meta?.deliveryState) continue;
      this.direct.delete(keyOf(sessionId, record.id));
      if (!this.submissions.has(sessionId, record.id)) continue;
      // A forgotten submission takes its bubble along, and with it what only the bubble knows of the message.
      if (userRow(sessionId, record.id)?.meta?.deliveryState) write(sessionId, record);
      this.submissions.noteForgotten(sessionId, record.id);
    }
  }

  /**
   * Shows a message that goes past the machine's queue, as it will stay. From then on it is a submission like all others:
   * its words are kept, and no page takes it away.
   */
  showDirectMessage(sessionId: string, record: UserRecord): void {
    const row = userRow(sessionId, record.id);
    // The record of an earlier attempt has come meanwhile.
    if (row && !row.meta?.deliveryState) return;
    this.direct.set(keyOf(sessionId, record.id), record);
    write(sessionId, record);
    const submissions = storage.getState().sessionSubmissions.get(sessionId);
    const payload = submissions?.find(({ id }) => id === record.id)?.payload ?? payloadOf(record);
    this.submissions.addLocal(sessionId, payload, 'sending');
  }

  private showBubble(sessionId: string, submission: Submission, deliveryState: DeliveryState): void {
    const { id, payload, failureReason } = submission;
    const session = storage.getState().sessions.get(sessionId);
    const row = userRow(sessionId, id);
    const record = this.direct.get(keyOf(sessionId, id));
    // A message past the queue looks as it will stay. Once a page has taken it away, it comes back as one that is being
    // sent: if it looked like a record again, each page that lacks it would count as another transcript's.
    if (row && !row.meta?.deliveryState && (!record || deliveryState === 'sending')) return;
    const delivery: Delivery = { deliveryState, ...(failureReason && { deliveryError: failureReason }) };
    if (row && isSameDelivery(row.meta, delivery)) return;
    // What is still being sent comes after all that is there by now.
    const timeOfBubble = () =>
      deliveryState === 'sending' ? timeOfNext(sessionId) : timeWritten(sessionId, payload.createdAt);
    if (record && session) {
      const createdAt = row ? record.createdAt : timeOfBubble();
      write(sessionId, { ...withDelivery(record, delivery), createdAt });
    } else if (row) rewriteBubble(sessionId, row, delivery);
    else if (session) {
      const { text, skills, goalMode, goalBudget, attachments, images, replyTo } = payload;
      const sent = buildOutboxSendPayload(text, skills, goalMode, goalBudget, attachments, images);
      const bubble = userRecord(id, { ...sent, images, replyTo }, session, delivery);
      write(sessionId, { ...bubble, createdAt: timeOfBubble() });
    }
  }

  /** A message that is being watched keeps its timer when its bubble is created again. */
  private watch(sessionId: string, id: string): void {
    const key = keyOf(sessionId, id);
    if (this.watches.has(key)) return;
    const watch: Watch = { endPause: () => {} };
    this.watches.set(key, watch);
    void this.awaitRecord(sessionId, id, watch);
  }

  private async awaitRecord(sessionId: string, id: string, watch: Watch): Promise<void> {
    const key = keyOf(sessionId, id);
    for (const pauseMs of [ACK_TIMEOUT_MS, ...ACCEPTED_RECONCILE_BACKOFF_MS]) {
      await new Promise<void>((resolve) => {
        watch.endPause = this.clock.after(pauseMs, resolve);
      });
      // For a session that is gone there is nothing to check. Should it come back, its bubbles begin anew.
      if (!storage.getState().sessions.has(sessionId)) {
        this.direct.delete(key);
        this.endWatch(sessionId, id);
        return;
      }
      // Without an answer from the machine, what is known here decides.
      const record = await this.verify(sessionId, id).catch(() => undefined);
      // Whatever happened to the message meanwhile counts for more than this wait.
      if (this.watches.get(key) !== watch) return;
      if (record) this.onUpsert(sessionId, [record]);
      else if (!this.accepted.has(key)) this.submissions.noteFailed(sessionId, id);
      if (this.watches.get(key) !== watch) return;
    }
    this.endWatch(sessionId, id);
    this.submissions.noteUnconfirmed(sessionId, id);
  }

  private endWatch(sessionId: string, id: string): void {
    const key = keyOf(sessionId, id);
    this.watches.get(key)?.endPause();
    this.watches.delete(key);
    this.accepted.delete(key);
  }
}

/** Ids are unique only within their session. */
function keyOf(sessionId: string, id: string): string {
  return `${sessionId}\u0000${id}`;
}

function userRow(sessionId: string, id: string): ReducerMessage | undefined {
  const state = storage.getState().sessionMessages.get(sessionId)?.reducerState;
  const row = state?.messages.get(state.messageIds.get(id) ?? '');
  return row?.role === 'user' ? row : undefined;
}

function isSameDelivery(current: Delivery = {}, next: Delivery): boolean {
  return current.deliveryState === next.deliveryState && current.deliveryError === next.deliveryError;
}

function withDelivery(record: UserRecord, delivery: Delivery): UserRecord {
  return { ...record, meta: { ...record.meta, ...delivery } };
}

function rewriteBubble(
  sessionId: string,
  { realID, createdAt, text, images = [], meta: current = {} }: ReducerMessage,
  delivery: Delivery,
): void {
  const { deliveryState: _state, deliveryError: _error, ...meta } = current;
  const inlineImages = images.flatMap(({ media_type = 'image/png', data }) => {
    return data === undefined ? [] : { media_type, data };
  });
  write(sessionId, {
    id: realID,
    createdAt,
    role: 'user',
    isSidechain: false,
    content: userContent(text ?? '', inlineImages),
    meta: { ...meta, ...delivery },
  });
}

function payloadOf({ id, content, meta }: UserRecord): OutboxMessage {
  const { text, images = [] } = userRowContent(content);
  return composeOutboxMessage({
    id,
    ...readSentText({ text, displayText: meta?.displayText }),
    images: images.flatMap(({ media_type = 'image/png', data }) =>
      data === undefined ? [] : { uri: `data:${media_type};base64,${data}`, media_type, data },
    ),
    replyTo: meta?.replyTo,
    goalMode: false,
    goalBudget: null,
  });
}

function write(sessionId: string, record: NormalizedMessage): void {
  storage.getState().upsertSessionMessages(sessionId, [record]);
}
