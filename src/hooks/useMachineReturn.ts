import { useEffect, useRef } from 'react';
import { apiSocket } from '@/sync/apiSocket';
import { useIsMachineOnline } from '@/sync/store/machineHooks';
import { useLatest } from './useLatest';

/** Calls back once the machine can be asked again, after it was away or this device had no connection. */
export function useMachineReturn(machineId: string | undefined, callback: () => void): void {
  const isOnline = useIsMachineOnline(machineId);
  const wasAway = useRef(false);
  const latest = useLatest(callback);
  useEffect(() => {
    if (isOnline && wasAway.current) latest.current();
    if (isOnline !== null) wasAway.current = !isOnline;
  }, [isOnline, latest]);
  useEffect(
    () => (machineId ? apiSocket.onReconnected(() => latest.current()) : undefined),
    [machineId, latest],
  );
}
