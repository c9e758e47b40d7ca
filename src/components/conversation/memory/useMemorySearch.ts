import { useState } from 'react';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { searchTerms } from '@/sync/personas/activity/plainTexts';
import { fetchSearchCapable, searchMemory } from '@/sync/personas/memory/memoryClient';
import type { MemorySearchAnswer } from '@/sync/personas/memory/memoryRecords';
import { pause } from '@/utils/pause';

const SEARCH_AFTER_MS = 250;
const NO_ANSWER: MemorySearchAnswer = { results: [], total: 0, truncated: false };

export function useMemorySearch(machineId: string, projectDir: string | undefined) {
  const [query, setQuery] = useState('');
  const terms = searchTerms(query);
  const capable = useKeyedLoad(machineId, fetchSearchCapable).data ?? false;
  const active = capable && terms.length > 0;
  const answer = useKeyedLoad(active ? [machineId, projectDir, query] : null, async (_key, { signal }) => {
    await pause(SEARCH_AFTER_MS, signal);
    // The query has changed meanwhile, so this answer isn't needed.
    if (signal.aborted) return NO_ANSWER;
    return searchMemory(machineId, projectDir, query);
  });
  return { capable, query, setQuery, terms, active, answer };
}
