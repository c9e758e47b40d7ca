import { useAction } from '@/hooks/useAction';
import { refreshMachines } from './refreshMachines';

/** Loads the list of machines again when a button is pressed. A success needs no message, since the list updates. */
export function useMachineRefresh(onFailure: (error: unknown) => void): {
  refreshing: boolean;
  refresh: () => void;
} {
  const { busy, run } = useAction();
  return { refreshing: busy, refresh: () => void run(refreshMachines, { onFailure }) };
}
