import { router, useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { leaveToRootConversation } from '@/components/wobba/useNavigateToSession';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { useDocumentVisible } from '@/hooks/useScreenActive';
import { subscribeAppEvent } from '@/sync/engine/appEvents';
import { shownWobbaWasDeleted } from '@/sync/personas/deleteWobba';
import { shouldCloseOpenThread } from '@/sync/personas/threadViews';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

const LIST_REFRESH_MS = 300_000;

/** Keeps the list of personas fresh while its screen is in use, and leaves that when its persona is deleted elsewhere. */
export function useFreshWobbas(
  machineId: string,
  supported: boolean,
  shown: { wobbaId: string | null | undefined; isRoot: boolean },
): void {
  const focused = useIsFocused();
  const refreshes = useDocumentVisible() && focused && supported && machineId !== '';
  const leaveIfDeleted = useEffectEvent((detail: unknown): boolean => {
    if (!shown.wobbaId || !shownWobbaWasDeleted(detail, shown.wobbaId, shown.isRoot)) return false;
    useWobbaStore.getState().removeWobba(shown.wobbaId);
    leaveToRootConversation(router, isSplitShellNow());
    return true;
  });
  useEffect(() => {
    if (!refreshes) return;
    // The list that is there stays good until the next time.
    const refresh = (fresh: boolean) => void refreshWobbas(machineId, { fresh }).catch(() => {});
    refresh(true);
    const timer = setInterval(() => refresh(true), LIST_REFRESH_MS);
    const stop = subscribeAppEvent('norvo:wobba-updated', (detail) => {
      if (!leaveIfDeleted(detail)) refresh(false);
    });
    return () => {
      clearInterval(timer);
      stop();
    };
  }, [refreshes, machineId]);
}

/** Tells the persona store which persona a home shows, and keeps the list of personas fresh. */
export function useShownWobba({
  machineId,
  wobbaId,
  isRoot,
  supported,
}: {
  machineId: string;
  wobbaId: string | null;
  isRoot: boolean;
  supported: boolean;
}): void {
  const focused = useIsFocused();
  useFreshWobbas(machineId, supported, { wobbaId, isRoot });

  useEffect(() => {
    if (focused) useWobbaStore.getState().setCurrentWobbaId(wobbaId);
  }, [focused, wobbaId]);

  useEffect(() => {
    if (!isRoot || !wobbaId) return;
    useWobbaStore.getState().setRootWobbaId(wobbaId);
    return () => {
      const { rootWobbaId, setRootWobbaId } = useWobbaStore.getState();
      if (rootWobbaId === wobbaId) setRootWobbaId(null);
    };
  }, [isRoot, wobbaId]);

  const previous = useRef(wobbaId);
  useEffect(() => {
    const { openThread, setOpenThread } = useWobbaStore.getState();
    if (shouldCloseOpenThread(previous.current, wobbaId, openThread)) setOpenThread(null);
    previous.current = wobbaId;
  }, [wobbaId]);
}
