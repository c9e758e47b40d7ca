import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useWobbaTabStore } from '@/components/wobba/wobbaTabStore';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useScreenActive } from '@/hooks/useScreenActive';
import { featurePorts } from '@/sync/engine/featurePorts';
import { onMachineReturn } from '@/sync/machines/machineReturns';
import { leftUnread, machineSetSessionRead } from '@/sync/ops/sessionEdits';
import { markReadRequest } from '@/sync/personas/unreadMarks';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { addLiveSubscriber, removeLiveSubscriber } from '@/sync/transcript/loadRules/liveSubscription';
import { createReadMarking } from './readMarking';

/** Loads a shown conversation, keeps it live, and marks its replies read while somebody can see them. */
export function useSessionBodyLifecycle(session: Session): void {
  const { id, unread, lastReplyTurnId } = session;
  useGitStatusAfterTurns(session);
  const isHomeTab = useWobbaTabStore(({ tab }) => tab === 'home');
  const split = useIsTablet();
  const isSeen = useScreenActive() && (split || isHomeTab);
  const [marking] = useState(() => createReadMarking((turnId) => machineSetSessionRead(id, true, turnId)));

  // Before the first paint: the load is what the user waits for.
  useLayoutEffect(() => {
    addLiveSubscriber(id);
    sync.onSessionVisible(id);
    sync.invalidatePendingQueue(id);
    return () => removeLiveSubscriber(id);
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

/** The agent may have changed files of the conversation's folder. While it waits for the user, its turn goes on. */
function useGitStatusAfterTurns({ id, thinking, thinkingStatus }: Session): void {
  const isInTurn = thinking || thinkingStatus === 'requires_action';
  const wasInTurn = useRef(isInTurn);
  useEffect(() => {
    if (wasInTurn.current && !isInTurn) featurePorts.invalidateGitStatus(id);
    wasInTurn.current = isInTurn;
  }, [id, isInTurn]);
}
