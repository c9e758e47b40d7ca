import { useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useFreshWobbas } from '@/components/wobba/useFreshWobbas';
import { useScreenActive } from '@/hooks/useScreenActive';
import { shouldCloseOpenThread } from '@/sync/personas/threadViews';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

/** Records which persona is on screen. On pages that belong to none, it stays the current one. */
export function useCurrentWobba(machineId: string, wobbaId: string | null): void {
  const focused = useIsFocused();
  // Another machine empties the store, and its default persona may have the same id.
  useEffect(() => {
    if (machineId && focused) useWobbaStore.getState().setCurrentWobbaId(wobbaId);
  }, [machineId, focused, wobbaId]);
}

/** Records in the persona store which persona a home shows, and keeps the list of personas up to date. */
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
  useFreshWobbas(machineId, useScreenActive() && supported, { wobbaId, isRoot });
  useCurrentWobba(machineId, wobbaId);

  useEffect(() => {
    if (!machineId || !isRoot || !wobbaId) return;
    useWobbaStore.getState().setRootWobbaId(wobbaId);
    return () => {
      const { rootWobbaId, setRootWobbaId } = useWobbaStore.getState();
      if (rootWobbaId === wobbaId) setRootWobbaId(null);
    };
  }, [machineId, isRoot, wobbaId]);

  const previous = useRef(wobbaId);
  useEffect(() => {
    const { openThread, setOpenThread } = useWobbaStore.getState();
    if (shouldCloseOpenThread(previous.current, wobbaId, openThread)) setOpenThread(null);
    previous.current = wobbaId;
  }, [wobbaId]);
}
