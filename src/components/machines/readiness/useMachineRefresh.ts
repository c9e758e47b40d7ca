import { useSingleFlight } from '@/hooks/useSingleFlight';
import { loadSync } from '@/sync/engine/lazySync';

/** Reads the list of machines again. Success needs no word: the home shows what the new list allows. */
export function useMachineRefresh(onFailure: (error: unknown) => void): {
  refreshing: boolean;
  refresh: () => void;
} {
  const { running, run } = useSingleFlight(() =>
    loadSync()
      .then(({ sync }) => sync.refreshMachines())
      .catch(onFailure),
  );
  return { refreshing: running, refresh: run };
}
