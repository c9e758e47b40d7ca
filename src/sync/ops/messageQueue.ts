/** The messages that a session's machine keeps until the agent takes them. */
import { z } from 'zod';
import { lenient, numberOrNull, readRows } from '@/utils/lenient';
import {
  normalizePendingQueueMessage,
  type OutboxMessage,
  withImagesOnce,
} from '../submissions/outboxMessage';
import { MESSAGE_REPLY_CAPABILITY } from '../transcript/items/replyText';
import { MESSAGE_REACTIONS_CAPABILITY } from '../transcript/reactions/reactions';
import { askSession, type MachineAnswer, throwIfRefused } from './envelope';

/** What this client can do with an agent's answers, as daemons name such capabilities. */
export const CLIENT_CAPABILITIES: readonly string[] = [
  MESSAGE_REPLY_CAPABILITY,
  MESSAGE_REACTIONS_CAPABILITY,
];

const QueuedMessageSchema = z.looseObject({
  id: z.string().min(1),
  text: z.string().catch(''),
  replyTo: lenient(z.object({ messageId: z.string().optional(), excerpt: z.string() })),
  goalMode: z.boolean().catch(false),
  goalBudget: numberOrNull,
  createdAt: z.number().catch(0),
});

export type QueueRemoval = {
  messages: OutboxMessage[];
  /** False when the machine had already taken the message. */
  removed: boolean;
  /** Why a message that was to be sent at once could not be. */
  dispatchError?: string;
};

/** `dispatched` is true when the agent has the message already. */
export async function sessionQueueMessage(
  sessionId: string,
  message: OutboxMessage,
): Promise<{ messages: OutboxMessage[]; dispatched: boolean }> {
  const params = { ...withImagesOnce(message), clientCapabilities: CLIENT_CAPABILITIES };
  const answer = await askQueue(sessionId, 'queue-message', params);
  return { messages: toOutboxMessages(answer), dispatched: answer.dispatched === true };
}

export async function sessionQueueList(sessionId: string): Promise<OutboxMessage[]> {
  return toOutboxMessages(await askQueue(sessionId, 'queue-list'));
}

/** With `dispatch` the message is sent at once in place of being dropped. */
export async function sessionQueueRemove(
  sessionId: string,
  messageId: string,
  options: { dispatch?: boolean } = {},
): Promise<QueueRemoval> {
  const params = { id: messageId, dispatch: options.dispatch === true };
  const answer = await askQueue(sessionId, 'queue-remove', params);
  const { removed, dispatchError } = answer;
  return {
    messages: toOutboxMessages(answer),
    removed: removed !== false,
    ...(typeof dispatchError === 'string' && { dispatchError }),
  };
}

export async function sessionQueueUpdate(
  sessionId: string,
  change: Pick<OutboxMessage, 'id'> & Partial<OutboxMessage>,
): Promise<OutboxMessage[]> {
  return toOutboxMessages(await askQueue(sessionId, 'queue-update', change));
}

/** The queue that an answer carries. */
export function toOutboxMessages(answer: MachineAnswer | null | undefined): OutboxMessage[] {
  return readRows(answer?.messages, QueuedMessageSchema).map(normalizePendingQueueMessage);
}

/** A refusal taken for an empty queue would make the app forget messages that still wait. */
async function askQueue(
  sessionId: string,
  method: string,
  params?: Readonly<Record<string, unknown>>,
): Promise<MachineAnswer> {
  return throwIfRefused(await askSession(sessionId, method, params), `${method} failed`);
}
