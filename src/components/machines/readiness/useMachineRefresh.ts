import { useAction } from '@/hooks/useAction';
import { refreshMachines } from '../refreshMachines';

/** Reads the list of machines again. Success needs no word: the home shows what the new list allows. */
export function useMachineRefresh(onFailure: (error: unknown) => void): {
  refreshing: boolean;
  refresh: () => void;
} {
  const { busy, run } = useAction();
  return { refreshing: busy, refresh: () => void run(refreshMachines, { onFailure }) };
}
