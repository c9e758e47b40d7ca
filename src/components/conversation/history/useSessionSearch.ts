import { useEffect, useState } from 'react';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineSearchSessions } from '@/sync/ops/sessionLists';
import { useMachineSupportsSessionSearch } from '@/sync/personas/useMachineSupportsSessionSearch';

const SEARCH_AFTER_MS = 350;
const RESULTS_MAX = 50;

/** Searches the messages of a machine's conversations, shortly after the user has stopped typing. */
export function useSessionSearch(machineId: string | undefined, initialQuery: string) {
  const [query, setQuery] = useState(initialQuery);
  const [searched, setSearched] = useState('');
  const isCapable = useMachineSupportsSessionSearch(machineId);
  const words = query.trim();
  // An empty field shows no results, even if an answer is still on its way.
  if (!words && searched) setSearched('');

  useEffect(() => {
    if (!isCapable) return;
    const timer = setTimeout(() => setSearched(words), SEARCH_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isCapable, words]);

  const answer = useKeyedLoad(
    machineId && searched ? [machineId, searched] : null,
    ([machine, text]) => machineSearchSessions(machine, { query: text, limit: RESULTS_MAX }),
    // The machine ends a search that takes too long, and reports it in its answer.
    { deadlineMs: null },
  );
  return {
    query,
    setQuery,
    isCapable,
    /** The query to which `answer` belongs. */
    searched,
    answer,
    searchNow() {
      if (words === searched) void answer.reload();
      else setSearched(words);
    },
  };
}
