import { useEffect } from 'react';
import { useLatest } from '@/loading/useLatest';
import { onMachineReturn } from '@/sync/machines/machineReturns';

/**
 * For what no `useKeyedLoad` reads: that loads again by itself when the machine can be asked again. `name` is the machine
 * or one of its conversations.
 */
export function useMachineReturn(name: string | null | undefined, callback: () => void): void {
  const latest = useLatest(callback);
  useEffect(() => onMachineReturn(name ? [name] : [], () => latest.current()), [name, latest]);
}
