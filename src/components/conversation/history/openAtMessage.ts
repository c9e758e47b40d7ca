import { router } from 'expo-router';
import { moveUser } from '@/components/navigation/backTrail';
import { navigatePeer } from '@/components/navigation/runConversationNav';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { machineIdForSession } from '@/sync/ops/envelope';
import { continuationTailFor } from '@/sync/personas/continuation';
import { sessionHref } from '@/sync/personas/wobbaRoutes';
import { requestMessageJump } from '@/sync/transcript/jumps/messageJump';
import { currentRoute } from '@/utils/currentRoute';

/** Opens a conversation scrolled to one of its messages, or to the words that a search has found in it. */
export function openAtMessage(
  sessionId: string,
  messageId: string,
  machineId = machineIdForSession(sessionId),
  words?: string,
): void {
  // This comes before the navigation, since a conversation without a requested position opens at its end.
  requestMessageJump(sessionId, messageId, Date.now(), words);
  if (!continuationTailFor(sessionId)) openConversation(sessionId, { machineId });
  // `openConversation` would open the continuation of this conversation, which doesn't contain the message.
  else if (isSplitShellNow())
    moveUser(() => navigatePeer(router, sessionHref(sessionId, machineId), currentRoute()));
  else router.push(sessionHref(sessionId, machineId));
}
