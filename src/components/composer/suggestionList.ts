/** The rows of the list of suggestions, and the selection among them. */
import type { ComponentType } from 'react';

/** One completion for the word under the cursor. */
export type Suggestion = {
  /** Unique within its list. */
  key: string;
  /** The text to insert. */
  text: string;
  component: ComponentType;
};

export type SuggestionList = {
  suggestions: readonly Suggestion[];
  /** The index of the selected row, or -1. */
  selected: number;
};

/** The id of a row's element, by which the text field names the selected row to screen readers. */
export const suggestionId = (listId: string | undefined, index: number) => listId && `${listId}-${index}`;

export type SelectionOptions = {
  /** When the rows change, keeps the selected index instead of the selected row. */
  clampSelection?: boolean;
  autoSelectFirst?: boolean;
  wrapAround?: boolean;
};

export const NO_SUGGESTIONS: SuggestionList = { suggestions: [], selected: -1 };

export function mergeSuggestions(
  before: SuggestionList,
  suggestions: readonly Suggestion[],
  { clampSelection = true, autoSelectFirst = true }: SelectionOptions = {},
): SuggestionList {
  const last = suggestions.length - 1;
  const first = autoSelectFirst && last >= 0 ? 0 : -1;
  const place = Math.min(before.selected, last);
  if (clampSelection) {
    const isNewlyOpen = before.suggestions.length === 0 && autoSelectFirst;
    return { suggestions, selected: isNewlyOpen || place < 0 ? first : place };
  }
  const key = before.suggestions[before.selected]?.key;
  const row = key === undefined ? -1 : suggestions.findIndex((suggestion) => suggestion.key === key);
  return { suggestions, selected: row >= 0 ? row : Math.max(place, first) };
}

export function moveSuggestion(list: SuggestionList, step: 1 | -1, wrapAround = true): SuggestionList {
  const selected = movedSelection(list.selected, step, list.suggestions.length, wrapAround);
  return selected === list.selected ? list : { ...list, selected };
}

/** From no selection, moving down selects the first row, and moving up the last one. */
export function movedSelection(selected: number, step: 1 | -1, count: number, wrapAround = true): number {
  if (count === 0) return selected;
  if (step === 1) {
    if (selected < count - 1) return selected + 1;
    return wrapAround ? 0 : selected;
  }
  if (selected > 0) return selected - 1;
  return wrapAround ? count - 1 : 0;
}
