import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { conversationState, isLayoutSwitch } from '@/components/chat/conversationState';
import { useWobbaTabStore } from '@/components/navigation/wobbaTabStore';
import { isSplitShellNow, useIsTablet } from '@/hooks/useDeviceClass';
import { useScreenActive } from '@/hooks/useScreenActive';
import { featurePorts } from '@/sync/engine/featurePorts';
import { onMachineReturn } from '@/sync/machines/machineReturns';
import { leftUnread, machineSetSessionRead } from '@/sync/ops/sessionEdits';
import { markReadRequest } from '@/sync/personas/unreadMarks';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { addLiveSubscriber, removeLiveSubscriber } from '@/sync/transcript/loadRules/liveSubscription';
import { createReadMarking } from './readMarking';

/** By then, the new layout shows the conversation, unless another screen covers it. */
const NEW_LAYOUT_STANDS_MS = 2000;

/** Loads a visible conversation, keeps it live, and marks its replies as read while the user can see them. */
export function useSessionBodyLifecycle(session: Session): void {
  const { id, unread, lastReplyTurnId } = session;
  useGitStatusAfterTurns(session);
  const isHomeTab = useWobbaTabStore(({ tab }) => tab === 'home');
  const split = useIsTablet();
  const isSeen = useScreenActive() && (split || isHomeTab);
  const [marking] = useState(() => createReadMarking((turnId) => machineSetSessionRead(id, true, turnId)));

  // Starts before the first paint, since the user is waiting for the messages.
  useLayoutEffect(() => {
    const wasSplit = isSplitShellNow();
    addLiveSubscriber(id);
    // Opening a conversation leads to its end.
    if (!conversationState(id).place) sync.onSessionVisible(id);
    sync.invalidatePendingQueue(id);
    return () => {
      // After a layout switch, the page is mounted anew. Until then, a live answer must not lose any of its text.
      if (isLayoutSwitch(wasSplit)) setTimeout(() => removeLiveSubscriber(id), NEW_LAYOUT_STANDS_MS);
      else removeLiveSubscriber(id);
    };
  }, [id]);

  useEffect(() => {
    if (!isSeen) return;
    leftUnread.delete(id);
    marking.tryAgain();
    return onMachineReturn([id], marking.tryAgain);
  }, [marking, isSeen, id]);
  useEffect(() => {
    const mayMark = isSeen && !leftUnread.has(id);
    marking.show(mayMark ? markReadRequest({ unread, lastReplyTurnId }) : undefined);
  }, [marking, unread, isSeen, lastReplyTurnId, id]);
}

/**
 * Refreshes the git status after each turn, in which the agent may have changed files. A turn goes on while the agent
 * waits for the user.
 */
function useGitStatusAfterTurns({ id, thinking, thinkingStatus }: Session): void {
  const isInTurn = thinking || thinkingStatus === 'requires_action';
  const wasInTurn = useRef(isInTurn);
  useEffect(() => {
    if (wasInTurn.current && !isInTurn) featurePorts.invalidateGitStatus(id);
    wasInTurn.current = isInTurn;
  }, [id, isInTurn]);
}
