import { useEffect, useLayoutEffect, useState } from 'react';
import { useWobbaTabStore } from '@/components/wobba/wobbaTabStore';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useScreenActive } from '@/hooks/useScreenActive';
import { apiSocket } from '@/sync/apiSocket';
import { machineSetSessionRead } from '@/sync/ops/sessionEdits';
import { markReadRequest } from '@/sync/personas/unreadMarks';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { addLiveSubscriber, removeLiveSubscriber } from '@/sync/transcript/loadRules/liveSubscription';
import { createReadMarking } from './readMarking';

/** Loads a shown conversation, keeps it live, and marks its replies read while somebody can see them. */
export function useSessionBodyLifecycle({ id, unread, lastReplyTurnId }: Session): void {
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
    marking.tryAgain();
    return apiSocket.onReconnected(marking.tryAgain);
  }, [marking, isSeen]);
  useEffect(
    () => marking.show(isSeen ? markReadRequest({ unread, lastReplyTurnId }) : undefined),
    [marking, unread, isSeen, lastReplyTurnId],
  );
}
