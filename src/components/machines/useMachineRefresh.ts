import { useAction } from '@/hooks/useAction';
import { refreshMachines } from './refreshMachines';

/** Reads the list of machines again, at the press of a button. Success needs no word: the screen shows the new list. */
export function useMachineRefresh(onFailure: (error: unknown) => void): {
  refreshing: boolean;
  refresh: () => void;
} {
  const { busy, run } = useAction();
  return { refreshing: busy, refresh: () => void run(refreshMachines, { onFailure }) };
}
