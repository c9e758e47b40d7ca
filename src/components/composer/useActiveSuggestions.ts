import { useEffect, useState } from 'react';
import { ValueSync } from '@/sync/engine/invalidateSync';
import {
  mergeSuggestions,
  moveSuggestion,
  NO_SUGGESTIONS,
  type SelectionOptions,
  type Suggestion,
} from './suggestionList';

export type SuggestionSource = (query: string) => Promise<readonly Suggestion[]>;

type ActiveSuggestions = [
  suggestions: readonly Suggestion[],
  selectedIndex: number,
  moveUp: () => void,
  moveDown: () => void,
];

/** Only the options of the first render count. */
export function useActiveSuggestions(
  query: string | undefined,
  source: SuggestionSource | undefined,
  { wrapAround = true, ...options }: SelectionOptions = {},
): ActiveSuggestions {
  const [list, setList] = useState(NO_SUGGESTIONS);
  const [lookUp] = useState(() =>
    createLookup((found) => setList((before) => mergeSuggestions(before, found, options))),
  );
  // Runs after every render, since callers often pass a new source, but looks up only new queries.
  useEffect(() => lookUp(query ?? '', source));

  const { suggestions, selected } = query ? list : NO_SUGGESTIONS;
  return [
    suggestions,
    selected,
    () => setList((before) => moveSuggestion(before, -1, wrapAround)),
    () => setList((before) => moveSuggestion(before, 1, wrapAround)),
  ];
}

/**
 * Looks up a new query at once, but only one at a time: of the queries that are typed during a lookup, only the latest
 * is looked up next. The list therefore always ends up with the latest query, however often the source changes.
 */
function createLookup(show: (found: readonly Suggestion[]) => void) {
  let latestQuery = '';
  let newestSource: SuggestionSource | undefined;
  const lookups = new ValueSync<string>(async (query) => {
    const found = query ? await newestSource?.(query) : undefined;
    if (found) show(found);
  });
  return (query: string, source: SuggestionSource | undefined) => {
    newestSource = source;
    if (query === latestQuery) return;
    latestQuery = query;
    lookups.setValue(query);
  };
}
