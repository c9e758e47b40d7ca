/** Leads from the quote in a reply to the quoted message, when the conversation is on screen. */

import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

/** True when it takes the jump. */
type ReplyJumpHandler = (messageId: string) => boolean;

const handlers = new Map<string, ReplyJumpHandler>();

export function registerReplyJump(sessionId: string, handler: ReplyJumpHandler): () => void {
  handlers.set(sessionId, handler);
  return () => {
    if (handlers.get(sessionId) === handler) handlers.delete(sessionId);
  };
}

/** False when nobody takes the jump. */
export function requestReplyJump(sessionId: string, messageId: string | null | undefined): boolean {
  if (!messageId) return false;
  try {
    return handlers.get(sessionId)?.(messageId) ?? false;
  } catch (error) {
    frontendLog(`reply jump failed: ${errorText(error)}`, 'warn');
    return false;
  }
}

export type JumpRow = {
  id: string;
  realID?: string | undefined;
  /** The records of what is folded into the row. */
  persistedMessageIds?: readonly string[];
};

/** Where the message stands, by the row's own id or that of its record; -1 when it is not there. */
export function indexOfMessage(rows: readonly JumpRow[], messageId: string): number {
  const index = rows.findIndex(({ id, realID }) => id === messageId || realID === messageId);
  return index >= 0
    ? index
    : rows.findIndex(({ persistedMessageIds }) => persistedMessageIds?.includes(messageId));
}
