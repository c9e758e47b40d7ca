/**
 * What the user changes about a session in a list or a transcript. A new value shows at once; when the machine does
 * not confirm it, the previous value is restored. Each edit returns whether it was confirmed. Only a new name, pin or place
 * can also fail, if its answer is lost. The `machineId` parameter serves only sessions whose own machine is not known.
 */
import { createKeyQueue } from '@/utils/keyQueue';
import { isUnansweredChange } from '@/utils/rpcError';
import type { Metadata } from '../session/sessionMetadata';
import { machineHasCapability } from '../socket/daemonCapabilities';
import { storage } from '../store/storage';
import { useReactionStore } from '../transcript/reactions/reactionStore';
import { MESSAGE_REACTIONS_CAPABILITY } from '../transcript/reactions/reactions';
import { askMachine, foldFailure, machineIdForSession } from './envelope';

type MachineId = string | null | undefined;

export async function machineSetSessionName(
  sessionId: string,
  name: string,
  machineId?: MachineId,
): Promise<boolean> {
  const trimmed = name.trim();
  if (!trimmed) return false;
  return editMetadata(sessionId, machineId, { name: trimmed }, 'set-session-name', { name: trimmed });
}

export async function machineSetSessionPinned(
  sessionId: string,
  pinned: boolean,
  machineId?: MachineId,
): Promise<boolean> {
  return editMetadata(sessionId, machineId, { pinned }, 'set-session-pinned', { pinned });
}

/** The place that the user gave the session in a list sorted by hand. */
export async function machineSetSessionSortKey(
  sessionId: string,
  sortKey: number,
  machineId?: MachineId,
): Promise<boolean> {
  if (!storage.getState().sessions.get(sessionId)?.metadata) return false;
  const sortAt = Date.now();
  const change = { manualSortKey: sortKey, manualSortAt: sortAt };
  return editMetadata(sessionId, machineId, change, 'set-session-sort-key', { sortKey, sortAt });
}

/** Sessions that the user marked as unread. They stay so on screen, until the user comes back to them. */
export const leftUnread = new Set<string>();

/** `seenTurnId` is the newest reply on screen: the machine keeps the mark when a later one has come. */
export async function machineSetSessionRead(
  sessionId: string,
  read: boolean,
  seenTurnId?: string | null,
  machineId?: MachineId,
): Promise<boolean> {
  const target = machineIdForSession(sessionId) ?? machineId;
  if (!target || !machineHasCapability(target, 'session-unread')) return false;
  const { sessions, applySessionUnread } = storage.getState();
  const replaced = sessions.get(sessionId)?.unread ?? false;
  if (!read) leftUnread.add(sessionId);
  applySessionUnread(sessionId, !read);

  const params = { sessionId, read, seenTurnId: (read && seenTurnId) || undefined };
  const answer = await foldFailure(
    () => askMachine(target, 'set-session-read', params),
    () => null,
  );
  if (!answer || answer.success === false) {
    leftUnread.delete(sessionId);
    applySessionUnread(sessionId, replaced);
    return false;
  }
  const { unread, lastReplyTurnId } = answer;
  if (typeof unread === 'boolean') {
    applySessionUnread(sessionId, unread, typeof lastReplyTurnId === 'string' ? lastReplyTurnId : null);
  }
  return true;
}

export function sessionSupportsReactions(sessionId: string): boolean {
  return machineHasCapability(machineIdForSession(sessionId), MESSAGE_REACTIONS_CAPABILITY);
}

export async function machineReactToMessage(
  sessionId: string,
  messageId: string,
  emoji: string,
  remove = false,
): Promise<boolean> {
  const machineId = machineIdForSession(sessionId);
  if (!machineId || !sessionSupportsReactions(sessionId)) return false;
  return foldFailure(
    async () => {
      const params = { sessionId, messageId, emoji, remove };
      const { success, reaction } = await askMachine(machineId, 'react-to-message', params);
      if (reaction) useReactionStore.getState().apply(sessionId, [reaction]);
      return success === true;
    },
    () => false,
  );
}

/** Of edits of the same field, each waits for the one before it, so that the last one counts. */
const edits = createKeyQueue();

async function editMetadata(
  sessionId: string,
  machineId: MachineId,
  change: Partial<Metadata>,
  method: string,
  params: Readonly<Record<string, unknown>>,
): Promise<boolean> {
  const target = machineIdForSession(sessionId) ?? machineId;
  if (!target) return false;
  const { sessions, updateSessionMetadata } = storage.getState();
  const previous = sessions.get(sessionId)?.metadata;
  updateSessionMetadata(sessionId, change);
  let failure: unknown;
  try {
    const { success } = await edits.run(`${method} ${sessionId}`, () =>
      askMachine(target, method, { sessionId, ...params }),
    );
    if (success !== false) return true;
  } catch (error) {
    failure = error;
  }
  // Only these fields are restored: the rest of the record may have changed meanwhile.
  if (previous) updateSessionMetadata(sessionId, valuesOf(previous, Object.keys(change)));
  if (isUnansweredChange(failure)) throw failure;
  return false;
}

function valuesOf(metadata: Metadata, fields: readonly string[]): Partial<Metadata> {
  return Object.fromEntries(fields.map((field) => [field, Reflect.get(metadata, field)]));
}
