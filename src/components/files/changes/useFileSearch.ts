import { useState } from 'react';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { type FileSearchItem, searchFiles } from '@/sync/suggestionFile';

type Found = { query: string; results: readonly FileSearchItem[] };

const RESULTS_MAX = 100;

/** Searches the working directory of a conversation. What was found last stays until the next answer comes. */
export function useFileSearch(sessionId: string, query: string, isWanted: boolean) {
  const { data } = useKeyedLoad(
    isWanted ? [sessionId, query] : null,
    async (): Promise<Found> => {
      // A search that fails shows the same as one that finds nothing.
      const results = await searchFiles(sessionId, query, { limit: RESULTS_MAX }).catch(() => []);
      return { query, results };
    },
    { deadlineMs: null },
  );
  const [found, setFound] = useState<Found | null>(null);
  if (!isWanted && found) setFound(null);
  if (data && data !== found) setFound(data);
  return { found, isSearching: isWanted && found?.query !== query };
}
