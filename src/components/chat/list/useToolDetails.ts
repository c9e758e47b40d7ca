import { useKeyedLoad } from '@/loading/useKeyedLoad';
import type { PersistedMessageUnit } from '@/sync/transcript/items/toolGroup';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { loadedToolGroupDetails, loadToolGroupDetails } from '@/sync/transcriptLoader/toolGroupDetails';

const NO_DETAILS: readonly DisplayMessage[] = [];

/** The full rows of finished calls, of which the store keeps only the outline. Null loads nothing. */
export function useToolDetails(sessionId: string, units: readonly PersistedMessageUnit[] | null) {
  const unitsKey = units?.map(({ dependencyIds }) => dependencyIds.join('\u0001')).join('\u0002');
  // After a failure the outlines stay, and the next expanding tries again.
  const { data, loading } = useKeyedLoad(
    unitsKey === undefined ? null : [sessionId, unitsKey],
    () => loadToolGroupDetails(sessionId, units ?? []),
    {
      isLasting: true,
      // A group is mounted anew when a call joins it at its start.
      initialData: loadedToolGroupDetails(sessionId, units ?? []),
      // While more calls come, the details of the earlier ones stay until all are loaded.
      keepDataWithin: sessionId,
    },
  );
  return { details: data ?? NO_DETAILS, isLoading: loading };
}
