import { router } from 'expo-router';
import { navigatePeer } from '@/components/wobba/runConversationNav';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { sessionHref } from '@/sync/personas/wobbaRoutes';
import { requestMessageJump } from '@/sync/transcript/jumps/messageJump';
import { currentRoute } from '@/utils/currentRoute';
import { continuationTailFor } from '../routes/continuationTail';

/** Opens a conversation scrolled to one of its messages. */
export function openAtMessage(sessionId: string, messageId: string): void {
  // Before the navigation: a conversation that opens without a jump shows its end.
  requestMessageJump(sessionId, messageId);
  if (!continuationTailFor(sessionId)) openConversation(sessionId);
  // The usual way would lead to the conversation that goes on from this one, which doesn't have the message.
  else if (isSplitShellNow()) navigatePeer(router, sessionHref(sessionId), currentRoute());
  else router.push(sessionHref(sessionId));
}
