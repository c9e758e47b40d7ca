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

/** The options of the first render hold. */
export function useActiveSuggestions(
  query: string | undefined,
  source: SuggestionSource | undefined,
  { wrapAround = true, ...options }: SelectionOptions = {},
): ActiveSuggestions {
  const [list, setList] = useState(NO_SUGGESTIONS);
  const [lookUp] = useState(() =>
    createLookup((found) => setList((before) => mergeSuggestions(before, found, options))),
  );
  // After every render, since the source is often a new one. Only a new query is looked up.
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
 * Looks up each new query at once, one at a time: what is typed during a lookup waits, and only the newest of it is looked
 * up next. So the list that is shown in the end belongs to the newest query, however often the source is replaced.
 */
function createLookup(show: (found: readonly Suggestion[]) => void) {
  let asked = '';
  let newestSource: SuggestionSource | undefined;
  const lookups = new ValueSync<string>(async (query) => {
    const found = query ? await newestSource?.(query) : undefined;
    if (found) show(found);
  });
  return (query: string, source: SuggestionSource | undefined) => {
    newestSource = source;
    if (query === asked) return;
    asked = query;
    lookups.setValue(query);
  };
}
