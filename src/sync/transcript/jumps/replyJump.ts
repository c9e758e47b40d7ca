/** Jumps from the quote in a reply to the quoted message, if the conversation is on screen. */

import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

/** Returns true if it handles the jump. */
type ReplyJumpHandler = (messageId: string) => boolean;

const handlers = new Map<string, ReplyJumpHandler>();

export function registerReplyJump(sessionId: string, handler: ReplyJumpHandler): () => void {
  handlers.set(sessionId, handler);
  return () => {
    if (handlers.get(sessionId) === handler) handlers.delete(sessionId);
  };
}

/** Returns false if nothing handles the jump. */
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
  /** The records that are folded into the row. */
  persistedMessageIds?: readonly string[];
};

/** The index of the message's row, found by the row's own id or that of its record; -1 if there is none. */
export function indexOfMessage(rows: readonly JumpRow[], messageId: string): number {
  const index = rows.findIndex(({ id, realID }) => id === messageId || realID === messageId);
  return index >= 0
    ? index
    : rows.findIndex(({ persistedMessageIds }) => persistedMessageIds?.includes(messageId));
}
