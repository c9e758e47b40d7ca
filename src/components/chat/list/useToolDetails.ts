import { useState } from 'react';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import type { PersistedMessageUnit } from '@/sync/transcript/items/toolGroup';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { loadToolGroupDetails } from '@/sync/transcriptLoader/toolGroupDetails';

/** The full rows of finished calls, of which the store keeps only the outline. Null loads nothing. */
export function useToolDetails(sessionId: string, units: readonly PersistedMessageUnit[] | null) {
  const unitsKey = units?.map(({ dependencyIds }) => dependencyIds.join('\u0001')).join('\u0002');
  // After a failure the outlines stay, and the next expanding tries again.
  const { data, loading } = useKeyedLoad(
    unitsKey === undefined ? null : [sessionId, unitsKey],
    () => loadToolGroupDetails(sessionId, units ?? []),
    { isLasting: true },
  );
  // While more calls come, the details of the earlier ones stay until all are loaded.
  const [details, setDetails] = useState<readonly DisplayMessage[]>([]);
  if (data && data !== details) setDetails(data);
  return { details, isLoading: loading };
}
