/** Hands a message to the agent of a session, past the machine's queue. */
import { randomUUID } from '@/utils/randomUUID';
import { isTransientSocketFailure } from '@/utils/rpcError';
import { readAnswer, throwIfRefused } from '../ops/envelope';
import { CLIENT_CAPABILITIES } from '../ops/messageQueue';
import type { RpcParams } from '../socket/localHost';
import type { InitialGoal } from '../submissions/sendPayload';
import type { SentMessage } from './userRecord';

/** The machine answers as soon as the agent has the message, and not when the turn is over. */
export const SEND_ACK_ON_DELIVERED = 'delivered';

const METHOD = 'send-message-local';

/** The machine accepts each message only once, so that it can safely be sent again another way. */
export type DirectMessage = SentMessage & {
  sessionId: string;
  localId: string;
  permissionMode: string;
  initialGoal?: InitialGoal;
};

export function buildSendMessageLocalParams(message: DirectMessage): RpcParams {
  const { text, images = [], permissionMode, initialGoal, replyTo, displayText, attachments } = message;
  return {
    requestId: randomUUID(),
    text,
    images,
    permission_mode: permissionMode,
    ...(initialGoal && { initialGoal }),
    ...(replyTo && { replyTo }),
    ...(displayText !== undefined && { displayText }),
    ...(attachments?.length && { attachments }),
    id: message.localId,
    clientCapabilities: CLIENT_CAPABILITIES,
    ackOn: SEND_ACK_ON_DELIVERED,
  };
}

export async function submitSendMessageLocal(
  call: (method: string, params: RpcParams) => Promise<unknown>,
  waitUntilConnected: () => Promise<void>,
  message: DirectMessage,
  guard?: () => void,
): Promise<void> {
  const params = buildSendMessageLocalParams(message);
  const answer = await submitAfterSocketRecovery(() => call(METHOD, params), waitUntilConnected, guard);
  throwIfRefused(readAnswer(answer), `${METHOD} failed`);
}

/** Tries once more when the connection was lost on the way. The guard fails once the message must not be sent any more. */
export async function submitAfterSocketRecovery<T>(
  attempt: () => Promise<T>,
  waitUntilConnected: () => Promise<void>,
  guard: () => void = () => {},
): Promise<T> {
  guard();
  try {
    return await attempt();
  } catch (error) {
    guard();
    if (!isTransientSocketFailure(error)) throw error;
  }
  await waitUntilConnected();
  guard();
  return attempt();
}
