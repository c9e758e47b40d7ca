/** Shortcuts for opening a conversation and for leaving one. */
import { router } from 'expo-router';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { machineIdForSession } from '@/sync/ops/envelope';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { requestSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import { moveUser } from './backTrail';
import type { ConversationHints } from './conversationNavigation';
import { conversationOpened, type StackRouter } from './runConversationNav';
import { openConversation } from './useOpenConversation';

/** On a phone, this changes neither the tab nor the open thread. */
export function useNavigateToSession(): (sessionId: string, hints?: ConversationHints) => void {
  return useIsTablet() ? openConversation : showOnPhoneHome;
}

/** This goes back instead of opening the home, which lies beneath every screen: a second one would stay mounted. */
export function leaveToRootConversation(stack: StackRouter, wide: boolean): void {
  useWobbaStore.getState().setOpenThread(null);
  stack.dismissTo(wide ? '/' : { pathname: '/', params: { session: '' } });
}

function showOnPhoneHome(sessionId: string, hints?: ConversationHints): void {
  conversationOpened.emit();
  const machineId = hints?.machineId ?? machineIdForSession(sessionId) ?? undefined;
  moveUser(() => {
    router.dismissTo({ pathname: '/', params: { session: sessionId, machineId } });
    return 'dismissTo';
  });
  requestSessionTailRestore(sessionId);
}
