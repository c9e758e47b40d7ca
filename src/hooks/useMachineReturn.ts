import { useEffect } from 'react';
import { onMachineReturn } from '@/sync/machines/machineReturns';
import { useLatest } from './useLatest';

/** For what no `useKeyedLoad` reads: that loads again by itself when the machine can be asked again. */
export function useMachineReturn(machineId: string | undefined, callback: () => void): void {
  const latest = useLatest(callback);
  useEffect(() => onMachineReturn(machineId ? [machineId] : [], () => latest.current()), [machineId, latest]);
}
