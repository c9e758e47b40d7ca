import { inTurnOfWindows, openWindows } from '@/platform/openWindows';
import { parseJson } from '@/utils/json';
import { loadUnsentImages } from '../cache/keptComposers';
import { toOutboxMessages } from '../ops/messageQueue';
import { machineGetSession } from '../ops/sessionLists';
import { captureAccount } from '../server/captureAccount';
import { loadUnsentTexts, type UnsentText } from '../settings/persistence';
import { storage } from '../store/storage';
import type { OutboxMessage } from '../submissions/outboxMessage';
import { isOutOfReach } from './machineReach';
import { pendingQueueSync } from './pendingQueueSync';

type Send = (sessionId: string, message: OutboxMessage) => void;

/**
 * Hands over the messages, in their order, that were still to be sent when the app was closed or reloaded, and shows again
 * those that have failed. Those of a conversation that isn't known yet, and whose machine can't be asked now, are left for
 * the next call.
 * @param send adds the message to the outbox before it waits for anything
 */
export async function resumeMessages(send: Send): Promise<void> {
  const sessionIds = loadUnsentTexts().flatMap(({ sessionId, reply }) => (reply ? [] : sessionId));
  // Each by itself: a machine may take long to answer.
  await Promise.all([...new Set(sessionIds)].map((sessionId) => resumeSession(sessionId, send)));
}

function resumeSession(sessionId: string, send: Send): Promise<void> {
  const isSameAccount = captureAccount();
  // Windows that open together would otherwise all take them.
  return inTurnOfWindows(`unsent-messages/${sessionId}`, async () => {
    const open = await openWindows();
    for (const unsent of loadUnsentTexts()) {
      const { id, text, message: kept, keptAt, hasFailed, hasImages, reply, windowId = '' } = unsent;
      if (unsent.sessionId !== sessionId || reply || open.has(windowId)) continue;
      if (!(await hasSession(unsent))) return;
      const images = hasImages ? await loadUnsentImages(sessionId, id).catch(() => null) : '[]';
      if (!isSameAccount()) return;
      // The store may have had no room to note that this window has it.
      if (pendingQueueSync.has(sessionId, id)) continue;
      const [message] = toOutboxMessages({
        messages: [{ id, text, createdAt: keptAt, ...kept, images: parseJson(images) }],
      });
      if (!message) continue;
      // Without images, the app was closed before the device had kept them.
      if (message.answers || (kept && !hasFailed && images !== null)) send(sessionId, message);
      else {
        pendingQueueSync.addLocal(sessionId, message, 'queued');
        pendingQueueSync.noteFailed(sessionId, id);
        // Only the answer may have got lost.
        pendingQueueSync.invalidate(sessionId);
      }
    }
  });
}

/** Only the lists of machines that the user works with are loaded. */
async function hasSession({ sessionId, machineId }: UnsentText): Promise<boolean> {
  const { sessions, applySessions } = storage.getState();
  if (sessions.has(sessionId)) return true;
  if (!machineId || isOutOfReach(machineId)) return false;
  const isSameAccount = captureAccount();
  const session = await machineGetSession(machineId, sessionId).catch(() => null);
  if (!session || !isSameAccount()) return false;
  applySessions([session]);
  return storage.getState().sessions.has(sessionId);
}
