import { useAction } from '@/hooks/useAction';
import { refreshMachines } from './refreshMachines';

/** Loads the list of machines again when a button is pressed. A machine that is new shows by itself. */
export function useMachineRefresh(
  onFailure: (error: unknown) => void,
  onDone?: () => void,
): {
  refreshing: boolean;
  refresh: () => void;
} {
  const { busy, run } = useAction();
  return { refreshing: busy, refresh: () => void run(refreshMachines, { onFailure, onDone }) };
}
