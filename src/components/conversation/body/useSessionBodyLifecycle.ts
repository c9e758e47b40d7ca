import { useEffect, useLayoutEffect } from 'react';
import { useWobbaTabStore } from '@/components/wobba/wobbaTabStore';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useScreenActive } from '@/hooks/useScreenActive';
import { machineSetSessionRead } from '@/sync/ops/sessionEdits';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { addLiveSubscriber, removeLiveSubscriber } from '@/sync/transcript/loadRules/liveSubscription';

/** Loads a shown conversation, keeps it live, and marks its replies read while somebody can see them. */
export function useSessionBodyLifecycle({ id, unread, lastReplyTurnId }: Session): void {
  const isHomeTab = useWobbaTabStore(({ tab }) => tab === 'home');
  const split = useIsTablet();
  const isSeen = useScreenActive() && (split || isHomeTab);

  // Before the first paint: the load is what the user waits for.
  useLayoutEffect(() => {
    addLiveSubscriber(id);
    sync.onSessionVisible(id);
    sync.invalidatePendingQueue(id);
    return () => removeLiveSubscriber(id);
  }, [id]);

  useEffect(() => {
    if (unread && isSeen) void machineSetSessionRead(id, true, lastReplyTurnId);
  }, [id, unread, isSeen, lastReplyTurnId]);
}
