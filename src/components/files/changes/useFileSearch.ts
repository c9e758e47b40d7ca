import { useEffect, useState } from 'react';
import { type FileSearchItem, searchFiles } from '@/sync/suggestionFile';

type Found = { query: string; results: readonly FileSearchItem[] };

const RESULTS_MAX = 100;

/** Searches the working directory of a conversation. What was found last stays until the next answer comes. */
export function useFileSearch(sessionId: string, query: string, isWanted: boolean) {
  const [found, setFound] = useState<Found | null>(null);
  if (!isWanted && found) setFound(null);

  useEffect(() => {
    if (!isWanted) return;
    let isLatest = true;
    const show = (results: readonly FileSearchItem[]) => {
      if (isLatest) setFound({ query, results });
    };
    // Nothing can be told of a failure but that nothing was found.
    searchFiles(sessionId, query, { limit: RESULTS_MAX }).then(show, () => show([]));
    return () => {
      isLatest = false;
    };
  }, [sessionId, query, isWanted]);

  return { found, isSearching: isWanted && found?.query !== query };
}
