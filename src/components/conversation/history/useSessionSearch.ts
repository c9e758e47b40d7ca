import { useEffect, useState } from 'react';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineSearchSessions } from '@/sync/ops/sessionLists';
import { useMachineSupportsSessionSearch } from '@/sync/personas/useMachineSupportsSessionSearch';

const SEARCH_AFTER_MS = 350;
const RESULTS_MAX = 50;

/** Searches what was said in a machine's conversations, shortly after the user has stopped typing. */
export function useSessionSearch(machineId: string | undefined, initialQuery: string) {
  const [query, setQuery] = useState(initialQuery);
  const [searched, setSearched] = useState('');
  const isCapable = useMachineSupportsSessionSearch(machineId);
  const words = query.trim();
  // An emptied field shows no results, also when an answer is still on its way.
  if (!words && searched) setSearched('');

  useEffect(() => {
    if (!isCapable) return;
    const timer = setTimeout(() => setSearched(words), SEARCH_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isCapable, words]);

  const answer = useKeyedLoad(
    machineId && searched ? [machineId, searched] : null,
    ([machine, text]) => machineSearchSessions(machine, { query: text, limit: RESULTS_MAX }),
    // The machine itself ends a search that takes too long, and says so in its answer.
    { deadlineMs: null },
  );
  return {
    query,
    setQuery,
    isCapable,
    /** What `answer` is about. */
    searched,
    answer,
    searchNow() {
      if (words === searched) void answer.reload();
      else setSearched(words);
    },
  };
}
