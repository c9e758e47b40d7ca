/** Opens any conversation, from a screen or from outside the app. */
import { router } from 'expo-router';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { wobbaHomeModeFromState } from '@/sync/personas/homeMode';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { requestSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import { currentRoute } from '@/utils/currentRoute';
import { keepEntry, moveUser } from './backTrail';
import {
  type ConversationHints,
  type ConversationNavContext,
  openConversationWith,
  shownConversationId,
} from './conversationNavigation';
import { markOpenThreadHandoff } from './openThreadHandoff';
import { conversationOpened, navigatePeer, runConversationNav, type StackRouter } from './runConversationNav';
import { useWobbaTabStore } from './wobbaTabStore';

type OpenOptions = {
  /** The conversation was on screen already, and its reader stays where they were instead of going to its end. */
  keepsPlace?: boolean;
};

export function openConversation(
  id: string,
  { router: stack = router, ...hints }: ConversationHints & OpenOptions & { router?: StackRouter } = {},
): void {
  if (!id.trim()) return;
  navigateToConversationTarget(stack, id.trim(), {
    ...hints,
    wide: isSplitShellNow(),
    pathname: currentRoute() || null,
    wobbaMode: wobbaHomeModeFromState(storage.getState()) === 'wobba',
  });
}

/**
 * Route, layout and home mode are read only when the function is called, so rows that use it don't render
 * when these change.
 */
export function useOpenConversation(): typeof openConversation {
  return openConversation;
}

export function navigateToConversationTarget(
  stack: StackRouter,
  id: string,
  options: ConversationHints & OpenOptions & Pick<ConversationNavContext, 'wide' | 'pathname' | 'wobbaMode'>,
): void {
  const {
    machineId: wobbaMachineId,
    wobbas,
    rootWobbaId,
    threadsByWobba,
    setOpenThread,
  } = useWobbaStore.getState();
  const { sessions } = storage.getState();
  const machineId = options.machineId?.trim() || sessions.get(id)?.metadata?.machineId;
  const context: ConversationNavContext = {
    ...options,
    machineId,
    wobbas,
    rootWobbaId,
    threadsByWobba,
    sessionsById: sessions,
    otherMachine: Boolean(machineId && wobbaMachineId) && machineId !== wobbaMachineId,
  };
  conversationOpened.emit();
  const open = () =>
    openConversationWith(id, context, {
      selectHomeTab: () => useWobbaTabStore.getState().setTab('home'),
      clearOpenThread: () => setOpenThread(null),
      setOpenThread: (thread) => {
        setOpenThread(thread);
        markOpenThreadHandoff(thread);
      },
      navigate: (result) => {
        if (result.action === 'push') navigatePeer(stack, result.href, options.pathname);
        else runConversationNav(stack, result);
      },
    }).action;
  if (options.keepsPlace) {
    keepEntry(open);
    return;
  }
  moveUser(open);
  requestSessionTailRestore(shownConversationId(id, context));
}
