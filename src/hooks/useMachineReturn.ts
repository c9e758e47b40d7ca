import { useEffect } from 'react';
import { useLatest } from '@/loading/useLatest';
import { onMachineReturn } from '@/sync/machines/machineReturns';

/**
 * Calls back when the machine can be reached again, for data that `useKeyedLoad` doesn't load: that reloads by itself.
 * `name` is the machine or one of its conversations.
 */
export function useMachineReturn(name: string | null | undefined, callback: () => void): void {
  const latest = useLatest(callback);
  useEffect(() => onMachineReturn(name ? [name] : [], () => latest.current()), [name, latest]);
}
