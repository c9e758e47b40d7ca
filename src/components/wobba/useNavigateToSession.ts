/** The short ways into a conversation and out of it. */
import { router } from 'expo-router';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { requestSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import { conversationOpened, type StackRouter } from './runConversationNav';
import { openConversation } from './useOpenConversation';

/** On a phone it leaves the tab and the open thread as they are. */
export function useNavigateToSession(): (sessionId: string) => void {
  return useIsTablet() ? openConversation : showOnPhoneHome;
}

/** Back, and not forth: the home lies under every screen, and a second one would stay mounted over it. */
export function leaveToRootConversation(stack: StackRouter, wide: boolean): void {
  useWobbaStore.getState().setOpenThread(null);
  stack.dismissTo(wide ? '/' : { pathname: '/', params: { session: '' } });
}

function showOnPhoneHome(sessionId: string): void {
  conversationOpened.emit();
  router.dismissTo({ pathname: '/', params: { session: sessionId } });
  requestSessionTailRestore(sessionId);
}
