import { useAction } from '@/hooks/useAction';
import { loadSync } from '@/sync/engine/lazySync';

/** Reads the list of machines again. Success needs no word: the home shows what the new list allows. */
export function useMachineRefresh(onFailure: (error: unknown) => void): {
  refreshing: boolean;
  refresh: () => void;
} {
  const { busy, run } = useAction();
  const refreshMachines = () => loadSync().then(({ sync }) => sync.refreshMachines());
  return { refreshing: busy, refresh: () => void run(refreshMachines, { onFailure }) };
}
